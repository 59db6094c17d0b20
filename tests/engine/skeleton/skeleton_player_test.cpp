// Skeletons on objects, inside the running frame loop.

#include "engine/skeleton/skeleton_player.h"

#include "engine/base/time.h"
#include "engine/draw/recording.h"
#include "engine/skeleton/steps.h"
#include "small_rig.h"
#include "support/world.h"

using namespace engine;

namespace {

class Players : public World {
 protected:
  Players() { Start(); }
  // An empty animation name leaves the pet in its rest pose, which the tests on eyes and overrides
  // start from.
  WorldSkeleton& MakePet(const std::string& name, const std::string& animation = "nod") {
    auto& pet = Object::Create(name).Add<WorldSkeleton>();
    pet.skeleton = Asset<SkeletonData>(rig);
    pet.animation = animation;
    return pet;
  }
  // Bone 3 is the head. Its place is given in the world, so the pet's own position, mirroring and
  // size count too.
  static Vec3 Head(WorldSkeleton& pet) { return pet.object().ToWorld({pet.Pose().BonePosition(3), 0}); }

  std::shared_ptr<const Rig> rig = RigWith(R"({ "animations": {
    "nod": { "loop": true, "length": 1, "swings": { "head": { "move": [0, 30] } } },
    "high": { "length": 0.05, "keys": [ { "body": [0, -50] } ] },
    "stand": { "loop": true, "length": 1, "keys": [ { "paw": { "stand": 1 } } ] },
    "walk": { "loop": true, "length": 0.8, "keys": [ { "paw": { "stand": 1 } } ],
              "steps": { "stride": 52, "lift": 18, "ground": 0.6, "begin": { "paw": 0 } } } } })");
};

void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT(glm::distance(a, b), 1e-4f) << a.x << " " << a.y << ", not " << b.x << " " << b.y; }

}  // namespace

TEST_F(Players, CallbacksMayHideAndDestroySkeletonsWhileTheyAdvance) {
  WorldSkeleton &first = MakePet("first"), &second = MakePet("second"), &third = MakePet("third");
  int completions = 0;
  // Runs while the skeletons advance and hides one pet and destroys two, its own included, so that
  // round has to bear changes in its middle.
  first.State().Set(0, "high", false)->onComplete.Add(Program(), [&](TrackEntry&) {
    ++completions;
    second.object().SetActive(false);
    third.object().DestroyNow();
    first.object().DestroyNow();
  });
  // Held on its own, so that the time can still be read while the pet is hidden.
  const Entry hidden = second.State().Current(0);
  Frames(10);
  EXPECT_EQ(completions, 1);
  const float stood = hidden->trackTime;
  Frames(5);
  EXPECT_EQ(hidden->trackTime, stood) << "hidden objects don't advance";
  // The message is built only when the check fails, so problems[0] isn't read from an empty list.
  EXPECT_TRUE(problems.empty()) << problems[0];
}

TEST_F(Players, NoFrameShowsASkeletonThatWasPutToRestInBetween) {
  WorldSkeleton& pet = MakePet("pet", "high");
  struct Changer : Component {
    void OnFrame() override { Get<WorldSkeleton>()->Pose().ToSetupPose(); }
  };
  pet.object().Add<Changer>();
  Frames(3);
  // 1.5 at rest plus 50 pixels, which are half a unit: the animated pose is back although Changer
  // resets it in each frame.
  EXPECT_NEAR(Head(pet).y, 2.0f, 1e-3f);
}

TEST_F(Players, FollowersKeepToTheirBoneAlsoOnAMirroredPetAndOnOneThatFollowsItself) {
  WorldSkeleton &bed = MakePet("bed"), &pet = MakePet("pet");
  pet.object().SetLocalScale({-1, 1, 1});
  const auto follow = [](Object& who, WorldSkeleton& whom) -> BoneFollower& {
    auto& follower = who.Add<BoneFollower>();
    follower.skeleton = &whom;
    follower.followRotation = false;
    follower.SetBone("head");
    return follower;
  };
  Object& hat = Object::Create("hat");
  BoneFollower& onHead = follow(hat, pet);  // comes first, though its pet has yet to follow the bed
  follow(pet.object(), bed);
  // Checked after each single frame: the bed's head keeps nodding, so a follower that lagged one
  // frame behind would be off. The pet has to be placed before the hat can be.
  for (int i = 0; i < 5; ++i) {
    Frames();
    ExpectNear(pet.object().Position(), Head(bed));
    ExpectNear(hat.Position(), Head(pet));
  }
  // A disabled follower leaves its object where it last put it.
  onHead.SetEnabled(false);
  const Vec3 stays = hat.Position();
  Frames(5);
  ExpectNear(hat.Position(), stays);
}

TEST_F(Players, AnObjectDrivesABoneForAsLongAsItIsAskedTo) {
  WorldSkeleton& pet = MakePet("pet", "");
  Object& hand = Object::Create("hand");
  hand.SetPosition({3, 2, 0});
  auto& holds = hand.Add<BoneOverride>();
  holds.skeleton = &pet;
  holds.bone = "head";
  Frames(2);
  ExpectNear(Head(pet), {3, 2, 0});
  const Vec2 eye = pet.Pose().BonePosition(pet.Pose().FindBone("eye-near"));
  EXPECT_NEAR(eye.y, 2.55f, 0.01f) << "what hangs on the bone comes along";
  holds.SetEnabled(false);
  Frames(2);
  ExpectNear(Head(pet), {0.42f, 1.5f, 0});
}

// Straight on, back, into the depth of a room that is seen from above, slowly, and by somebody small.
TEST_F(Players, AFootThatIsPutDownStaysThereWhereverTheWalkGoes) {
  struct Way {
    Vec3 velocity;
    bool isMirrored;
    float size;
  };
  for (const Way& way : {Way{{1, 0, 0}, false, 1}, {{-0.9f, 0, 0}, true, 1}, {{0, 0, 1}, false, 1}, {{0.5f, 0, -0.7f}, false, 1}, {{0.3f, 0, 0}, false, 0.6f}}) {
    WorldSkeleton& pet = MakePet("walker", "walk");
    pet.object().SetRotation(FromEuler({25, 0, 0}));
    pet.object().SetLocalScale({way.isMirrored ? -way.size : way.size, way.size, 1});
    const Vec3 up = pet.object().Rotation() * Vec3(0, 1, 0);
    const int paw = pet.Pose().FindBone("paw");
    float furthest = 0, travelled = 0;
    Vec2 before(0, 0);
    for (int frame = 0; frame < 96; ++frame) {
      FitSteps(pet, way.velocity);
      pet.object().SetPosition(pet.object().Position() + way.velocity * Time::Delta());
      Frames(1);
      const Vec3 at = pet.object().ToWorld({pet.Pose().BonePosition(paw), 0});
      // The pet is tilted by 25 degrees, so its place is measured in the plane it is drawn in:
      // across by x, and in height along its own up direction. A walk into the depth thus counts
      // as height.
      const Vec2 seen(at.x, glm::dot(at, up));
      // The share of the 0.8 second loop that has passed. The paw is on the ground for the first
      // 0.6 of it, and the window from 0.06 to 0.56 keeps clear of setting down and lifting off.
      const float part = std::fmod(pet.State().Current(0)->trackTime, 0.8f) / 0.8f;
      if (frame > 10 && part > 0.06f && part < 0.56f) furthest = std::max(furthest, glm::distance(seen, before));
      travelled += glm::distance(seen, before);
      before = seen;
    }
    EXPECT_LT(furthest, 0.002f) << way.velocity.x << " " << way.velocity.z << " slides";
    EXPECT_GT(travelled, 0.2f) << "it never lifted its foot";
    pet.object().Destroy();
  }
}

TEST_F(Players, FeetStayWhereTheyAreWhileABodyGathersSpeedAndStops) {
  WorldSkeleton& pet = MakePet("walker", "");
  const int paw = pet.Pose().FindBone("paw");
  const auto foot = [&] { return pet.object().ToWorld({pet.Pose().BonePosition(paw), 0}); };
  // The comma runs one frame first, so that the pose has been applied before the foot is measured.
  const Vec3 rest = (Frames(1), foot());
  float slip = 0, way = 0;
  Vec3 before = foot();
  const auto go = [&](float speed) {
    pet.object().SetPosition(pet.object().Position() + Vec3(speed, 0, 0) * Time::Delta());
    Frames(1);
    if (speed > 0) FitSteps(pet, {speed, 0, 0});
    // Counts as slip only if the foot was near ground height both before and after the frame,
    // which leaves out its way through the air.
    if (const Vec3 now = foot(); std::max(now.y, before.y) < rest.y + 0.01f) slip += std::abs(now.x - before.x);
    way += speed * Time::Delta(), before = foot();
  };
  pet.State().Set(0, "walk", true);
  FitSteps(pet, {0, 0, 0});
  // Gathers speed from 0 to 1.1 in 45 frames; the next loop brakes to 0.11 in 12, and then the pet
  // stands.
  for (int frame = 0; frame < 45; ++frame) go(0.025f * static_cast<float>(frame));
  for (int frame = 0; frame < 12; ++frame) go(1.1f - 0.09f * static_cast<float>(frame));
  pet.State().Set(0, "stand", true);
  for (int frame = 0; frame < 90; ++frame) go(0);
  EXPECT_LT(slip, 0.02f * way);
  EXPECT_NEAR(foot().x - pet.object().Position().x, rest.x, 0.01f) << "in the end it stands as it is drawn";
}

TEST_F(Players, EyesTurnTowardsTheirTargetAndBack) {
  WorldSkeleton& pet = MakePet("pet", "");
  auto& look = pet.object().Add<EyeLook>();
  look.skeleton = &pet;
  Frames(2);
  const int bone = pet.Pose().FindBone("eye-near");
  const Vec2 rest = pet.Pose().BonePosition(bone);
  Object& ball = Object::Create("ball");
  ball.SetPosition({5, rest.y, 0});
  look.target = &ball;
  Frames(60);
  // The ball is nearly 5 units away, but the eye moves by just 0.04.
  EXPECT_NEAR(pet.Pose().BonePosition(bone).x, rest.x + 0.04f, 0.003f);
  look.target = nullptr;
  Frames(60);
  EXPECT_NEAR(pet.Pose().BonePosition(bone).x, rest.x, 0.001f);
}

TEST_F(Players, PartsDrawnElsewhereAreLeftOutOfTheRest) {
  WorldSkeleton& pet = MakePet("pet");
  // A copy, because the rig's own skin is shared and must not change.
  auto skin = std::make_shared<SkinData>(*rig->FindSkin("plain"));
  skin->textures = {Texture::White()};
  pet.Pose().SetSkin(skin);
  Frames();
  const auto corners = [](Renderer& renderer) {
    DrawList list;
    list.state().Begin({100, 100});
    list.state().SetView(glm::orthoLH_NO(-9.0f, 9.0f, -9.0f, 9.0f, -9.0f, 9.0f), 0.01f, 0);
    renderer.Draw(list);
    // Four corners for each part drawn: 12 for tail, body and eyes, 4 for the eyes alone once the
    // head is drawn elsewhere, and 8 for what the pet keeps.
    return list.state().vertices.size();
  };
  EXPECT_EQ(corners(pet), 12u);
  auto& head = Object::Create("head in front").Add<SkeletonParts>();
  // Switched off while skeleton and bones are set, so that it is enabled with both in place.
  head.SetEnabled(false);
  head.skeleton = &pet;
  head.bones = {"head"};
  head.SetEnabled(true);
  EXPECT_EQ(corners(head), 4u);
  EXPECT_EQ(corners(pet), 8u);
  pet.outlineWidth = 3;  // runs around all of it
  const std::size_t outlined = corners(pet);
  pet.outlineWidth = 0;
  head.SetEnabled(false);
  EXPECT_EQ(corners(pet), 12u);
  pet.outlineWidth = 3;
  // The same number as while the eyes were drawn elsewhere: the outline doesn't depend on which
  // object draws a part.
  EXPECT_EQ(corners(pet), outlined);
}
