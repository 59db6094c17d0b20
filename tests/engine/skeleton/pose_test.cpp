/*
 * Plays small animations on a test rig and checks the places, angles and visible parts that come
 * out. The fixture builds the rig from a JSON text, then an animation state and a skeleton on it;
 * each update advances the state before applying it, and the checks read the resulting pose.
 * Tracks are layered, with the main animation on 0, extras above it and growth on 6. The texts
 * count y downwards, the skeleton upwards.
 */
#include "engine/skeleton/pose.h"

#include <gtest/gtest.h>

#include "engine/skeleton/animation_state.h"
#include "small_rig.h"

using namespace engine;

namespace {

class Posing : public testing::Test {
 protected:
  // Has to come first in a test: rig, state and skeleton are null until then.
  void Use(const std::string& motions) {
    rig = RigWith(motions);
    state = std::make_shared<AnimationState>(rig);
    skeleton = std::make_unique<Skeleton>(rig);
    skeleton->SetSkin("plain");
  }
  Vec2 Place(const char* bone) { return skeleton->BonePosition(skeleton->FindBone(bone)) * kPixelsPerUnit; }
  // With 0 seconds it shows what was just set or changed without letting time pass.
  void Update(float seconds) {
    state->Advance(seconds);
    state->Apply(*skeleton);
  }
  std::string Seen() {  // parts, back to front
    std::string names;
    for (const auto& shape : skeleton->pose().Shapes()) names += rig->file.parts[shape.part].name + " ";
    return names;
  }
  std::shared_ptr<const Rig> rig;
  std::shared_ptr<AnimationState> state;
  std::unique_ptr<Skeleton> skeleton;
};

void ExpectNear(Vec2 a, Vec2 b, float off = 0.15f) {
  EXPECT_NEAR(a.x, b.x, off);
  EXPECT_NEAR(a.y, b.y, off);
}

}  // namespace

// The numbers are those of the script that draws poses for the artists.
TEST_F(Posing, JointsCombineAsInTheArtistsPictures) {
  Use(R"({ "poses": {
    "sleep": { "body": { "move": [-14, 36], "scale": [1, 0.95] }, "leg": { "rotate": -78, "move": [14, 14] }, "paw": { "rotate": 70 } },
    "adult": { "body": { "move": [0, -36], "scale": [1.14, 1.06] }, "leg": { "scale": [0.92, 1.48] }, "paw": { "scale": [0.98, 0.66] } },
    "walk": { "body": { "move": [0, -2], "rotate": -2 }, "leg": -24, "paw": 6 } },
    "animations": {
      "sleep": { "keys": [ { "pose": "sleep" } ] }, "walk": { "keys": [ { "pose": "walk" } ] },
      "06age": { "growth": true, "keys": [ { "pose": "adult" } ] } } })");
  state->Set(0, "sleep", false);
  Update(0);
  // Takes a point of the artists' drawing through the bone's matrix. Their y points down and the
  // skeleton's up, so it is negated on the way in and again on the way out.
  const auto at = [&](const char* bone, Vec2 drawn) {
    skeleton->pose().Place();
    const Vec2 seen = skeleton->pose().bones[rig->FindBone(bone)](Vec2(drawn.x, -drawn.y));
    return Vec2(seen.x, -seen.y);
  };
  ExpectNear(at("paw", {0, 0}), {48.82f, 9.186f});
  // Leg and paw turn by -78 + 70 = -8 degrees. 100 pixels at that angle are 99.0 across and -13.9
  // in height, and the body's 0.95 makes that -13.2.
  ExpectNear(at("paw", {100, 0}), {48.82f + 99.0f, 9.186f - 13.2f});
  state->Clear(0);
  state->Set(0, "walk", false);
  state->Set(6, "06age", true);
  Update(0);
  ExpectNear(at("paw", {0, 0}), {48.677f, -10.226f}, 0.3f);
  ExpectNear(at("paw", {0, 100}), {48.677f + 41.8f, -10.226f + 95.4f}, 0.3f);
}

TEST_F(Posing, StandingPawsStayWhereTheyAreAtEveryAgeWhateverTheBodyDoes) {
  Use(R"({ "animations": {
    "bob": { "loop": true, "length": 1, "keys": [ { "paw": { "stand": 1 } } ],
             "swings": { "body": { "move": [6, 12], "rotate": 8, "scale": [1, 1.1] }, "chest": { "rotate": 5, "lag": 0.3 } } },
    "06age": { "growth": true, "keys": [ { "body": { "move": [0, -30], "scale": 1.1 }, "leg": { "scale": [0.9, 1.6] }, "paw": { "scale": [1, 0.6] } } ] } } })");
  state->Set(0, "bob", true);
  const Entry age = state->Set(6, "06age", true);
  for (const float alpha : {0.0f, 0.5f, 1.0f}) {
    age->alpha = alpha;
    Update(0);
    // Taken anew at each age, since growing may change where the paw stands; the swinging body may
    // not.
    const Vec2 stands = Place("paw");
    // Ten steps of 0.11 seconds make 1.1, so the end of the one-second loop is crossed as well.
    for (int i = 0; i < 10; ++i) {
      Update(0.11f);
      ExpectNear(Place("paw"), stands, 0.01f);
      // The leg reaches it: its end, drawn without the paw, lies on the same spot.
      ExpectNear(skeleton->pose().bones[rig->FindBone("leg")]({35, 14}), stands, 0.01f);
    }
  }
}

TEST_F(Posing, ALegThatCannotReachItsPlaceIsNoRubber) {
  Use(R"({ "animations": { "reach": { "length": 1, "keys": [ { "paw": { "stand": 1 } }, { "at": 1, "paw": { "move": [200, -40] } } ] } } })");
  const Entry reach = state->Set(0, "reach", false);
  Update(0);
  const float rest = glm::distance(Place("leg"), Place("paw"));
  for (int i = 0; i < 20; ++i) {
    const Vec2 shoulder = Place("leg"), paw = Place("paw");
    Update(0.05f);
    EXPECT_LT(glm::distance(Place("leg"), Place("paw")), 1.81f * rest) << reach->trackTime;
    // Adds up how far shoulder and paw came in this one step, so a jump shows even if the leg
    // keeps a fitting length.
    EXPECT_LT(glm::distance(Place("leg"), shoulder) + glm::distance(Place("paw"), paw), 32) << "it snaps at " << reach->trackTime;
  }
  EXPECT_GT(Place("leg").x, 32 + 0.3f * rest) << "the shoulder comes along";
}

TEST_F(Posing, APictureOnALegKeepsItsShapeWhenTheLegGivesWay) {
  Use(R"({ "animations": { "sit": { "keys": [ { "leg": { "rotate": 30, "scale": [1, 0.4] } } ] } } })");
  state->Set(0, "sit", false);
  Update(0);
  skeleton->pose().Place();
  const Affine &leg = skeleton->pose().bones[rig->FindBone("leg")], &mark = skeleton->pose().bones[rig->FindBone("mark")];
  ExpectNear(mark({32, 44}), leg({32, 44}));
  // Equal axes mean that the picture isn't squashed, and the zero product below that they still
  // meet at a right angle, although the leg is pressed to 0.4 on one axis.
  EXPECT_NEAR(glm::length(mark.x), glm::length(mark.y), 1e-4f);
  EXPECT_NEAR(glm::dot(mark.x, mark.y), 0, 1e-4f);
}

TEST_F(Posing, WhoIsCalledAwayWhileSittingLiftsTheFeet) {
  // Both places are on the floor, 44 pixels apart, so a plain blend would slide the paw along it.
  Use(R"({ "animations": {
    "sit": { "keys": [ { "paw": { "stand": 1, "move": [44, 0] } } ] }, "stand": { "keys": [ { "paw": { "stand": 1, "move": [0, 0] } } ] } } })");
  state->Set(0, "sit", true);
  Update(0);
  const float floor = Place("paw").y;
  state->Set(0, "stand", true);
  float highest = 0;
  for (int i = 0; i < 30; ++i) Update(1 / 60.0f), highest = std::max(highest, Place("paw").y - floor);
  EXPECT_GT(highest, 10);
  EXPECT_NEAR(Place("paw").y, floor, 0.01f);
}

TEST_F(Posing, AFadeGoesStraightFromOneToTheOtherAndLeavesNothing) {
  Use(R"({ "animations": {
    "low": { "keys": [ { "body": { "scale": 0.5, "move": [0, 30] }, "eyes": "closed" } ] },
    "low2": { "keys": [ { "body": { "scale": 0.5, "move": [0, 30] }, "tail": 20 } ] },
    "01tilt": { "keys": [ { "head": 40, "eyes": "happy" } ] } } })");
  state->Set(0, "low", true);
  Update(0);
  const Vec2 head = Place("head");
  state->Set(0, "low2", true);
  // Both animations hold the body alike. A fade that passed through the rest pose would lift the
  // head on its way.
  for (int i = 0; i < 12; ++i) {
    Update(1 / 60.0f);
    ExpectNear(Place("head"), head, 0.05f);
  }
  EXPECT_EQ(Seen(), "tail body eyes-open ");

  const int bone = rig->FindBone("head");
  state->Set(1, "01tilt", false);
  Update(0.01f);
  // At full strength after a hundredth of a second: on a track that was empty there is no fade in.
  EXPECT_NEAR(skeleton->BoneAngle(bone), -40, 0.1f);
  EXPECT_EQ(Seen(), "tail body eyes-shut ");
  state->SetEmpty(1, 0.25f);
  // Half of the 0.25 seconds has passed, so half of -40 is left. The next 0.2 go past the end.
  Update(0.125f);
  EXPECT_NEAR(skeleton->BoneAngle(bone), -20, 0.1f);
  Update(0.2f);
  EXPECT_NEAR(skeleton->BoneAngle(bone), 0, 0.01f);
  EXPECT_EQ(Seen(), "tail body eyes-open ");
}

TEST_F(Posing, AClearedTrackLeavesItsPoseUntilSomethingElsePosesThoseJoints) {
  Use(R"({ "animations": { "01tilt": { "keys": [ { "head": 40 } ] }, "01wag": { "keys": [ { "tail": 10 } ] }, "rest": { "length": 1 } } })");
  const int bone = rig->FindBone("head");
  state->Set(1, "01tilt", false);
  Update(0);
  state->Clear(1);
  state->Set(1, "01wag", false);
  Update(0.1f);
  EXPECT_NEAR(skeleton->BoneAngle(bone), -40, 0.1f);
  // rest has no keys, yet on track 0 it takes the head back to 0, while the wag, which moves just
  // the tail, left it alone.
  state->Set(0, "rest", false);
  Update(0.1f);
  EXPECT_NEAR(skeleton->BoneAngle(bone), 0, 0.01f);
}

TEST_F(Posing, PartsComeAndGoFadeAndChangeTheirOrder) {
  Use(R"({ "animations": {
    "curl": { "keys": [ { "order": { "tail": "eyes-open" } } ] },
    "04dirt": { "keys": [ { "dirt": "mud" } ] }, "07off": { "keys": [ { "tail": { "alpha": 0 } } ] } } })");
  state->Set(0, "curl", false);
  // The empty entry gives the dirt something to fade in from. After 0.1 seconds it is at 0.5, so
  // the fade takes 0.2.
  state->SetEmpty(4, 0);
  state->Set(4, "04dirt", false);
  Update(0.1f);
  EXPECT_EQ(Seen(), "body eyes-open tail dirt ");
  EXPECT_NEAR(skeleton->pose().slots[rig->FindSlot("dirt")].alpha, 0.5f, 0.01f) << "what isn't there at rest fades in";
  const Entry off = state->Set(7, "07off", false);
  // The tail goes from alpha 1 towards 0, and a quarter of the way gives 0.75. At full strength it
  // reaches 0 and the part is no longer listed.
  off->alpha = 0.25f;
  Update(0.1f);
  EXPECT_NEAR(skeleton->pose().slots[rig->FindSlot("tail")].alpha, 0.75f, 0.01f);
  off->alpha = 1;
  Update(0.1f);
  EXPECT_EQ(Seen(), "body eyes-open dirt ");
}

TEST_F(Posing, ASkinThatIsGrownIsNotMadeToGrowAgain) {
  Use(R"({ "animations": { "walk": { "length": 1 }, "06age": { "growth": true, "keys": [ { "head": { "scale": 0.5, "move": [0, -40] } } ] } } })");
  auto grown = PlainSkin(rig->file, "grown");
  grown->grown = "06age";
  skeleton->SetSkin(grown);
  state->Set(0, "walk", true);
  Update(0);
  const Vec2 head = Place("head");
  // The head rests at 150 and 06age lifts it by 40, so this skin shows it grown before a track
  // plays 06age. Growing again at 0.5 would raise it by some 20 more.
  EXPECT_NEAR(head.y, 190, 0.1f);
  state->Set(6, "06age", true)->alpha = 0.5f;
  Update(0);
  ExpectNear(Place("head"), head);
}

TEST_F(Posing, CombinedSkinsKeepTheLaterPictures) {
  Use("{}");
  auto coat = PlainSkin(rig->file), hat = PlainSkin(rig->file);
  coat->textures = {nullptr};
  hat->textures = {nullptr};
  hat->build = {{3, 15, {0, 0}, {1, 1}}};
  // Page -1 means no picture, so the hat covers part 0 alone. Its page 0 becomes 1 behind the
  // coat's single texture, while part 1 keeps the coat's page 0.
  for (std::size_t i = 1; i < hat->pictures.size(); ++i) hat->pictures[i].page = -1;
  const auto both = Skeleton::CombineSkins("both", {coat, nullptr, hat});
  EXPECT_EQ(both->pictures[0].page, 1);
  EXPECT_EQ(both->pictures[1].page, 0);
  skeleton->SetSkin(both);
  EXPECT_NEAR(skeleton->BoneAngle(3), 15, 0.01f);
}

TEST_F(Posing, PartsThatASkinHasNoPictureForAreLeftOut) {
  Use(R"({ "animations": { "stand": { "keys": [ { "rest": true } ] } } })");
  const auto torn = PlainSkin(rig->file, "torn");
  // Leaves fewer pictures than the rig has parts: tail and body keep theirs, and the eyes have no
  // entry at all.
  torn->pictures.resize(2);
  skeleton->SetSkin(torn);
  EXPECT_EQ(Seen(), "tail body ");
  skeleton->SetSkin(Skeleton::CombineSkins("none", {nullptr}));  // the file of a pet's only skin is missing
  EXPECT_EQ(Seen(), "");
}

// An ear is drawn in two pictures: they must not part where it bends, and keep their shape further away.
TEST_F(Posing, EarsBendSoftly) {
  RigFile file = SmallRig();
  // Taken before anything is added: a new bone or part gets the old size as its index, so the
  // order of the additions below has to match.
  const int ear = static_cast<int>(file.bones.size()), tip = ear + 1, lower = static_cast<int>(file.parts.size()), upper = lower + 1;
  file.bones.push_back({"ear-near", 3, {0, 260}});
  file.bones.push_back({"ear-near-tip", ear, {0, 320}});
  file.parts.push_back({"ear-near", ear, 1, {0}});
  file.parts.push_back({"ear-near-tip", tip, 1, {0}});
  const Rig bending(file, {PlainSkin(file)});
  Skeleton::Pose pose(bending);
  pose.Place();
  EXPECT_FALSE(pose.IsBent(lower));
  pose.moves[tip].rotate = 70;
  // moves was changed by hand, so the flag is reset to have Place work the bones out again.
  pose.placed = false;
  pose.Place();
  EXPECT_TRUE(pose.IsBent(lower) && pose.IsBent(upper));
  EXPECT_FALSE(pose.IsBent(0)) << "only what is soft";
  // The tip's joint lies at 320. Here, 40 pixels before it, a point follows the ear alone, and 40
  // pixels beyond it the tip alone.
  ExpectNear(pose.Bent(lower, {10, 280}), pose.bones[ear]({10, 280}));
  ExpectNear(pose.Bent(upper, {10, 360}), pose.bones[tip]({10, 360}));
  Vec2 before = pose.Bent(lower, {12, 280});
  // Goes along the ear across the joint, one pixel at a time. Both pictures must put a point in
  // the same spot, or a gap would open between them.
  for (float y = 281; y < 360; ++y) {
    const Vec2 one = pose.Bent(lower, {12, y});
    ExpectNear(one, pose.Bent(upper, {12, y}), 0.01f);
    EXPECT_LT(glm::distance(one, before), 2.5f) << "torn at " << y;
    before = one;
  }
}
