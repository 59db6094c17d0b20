// Pets with powers of their own: the cat with the mood cloud and the dog with the portal. A child takes them out of whatever they do.

#include "engine/skeleton/data.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/room/powers/invisibility_controller.h"
#include "game/room/powers/mood_cloud_controller.h"
#include "game/room/powers/portal_controller.h"
#include "game/room/toys/mini_ball.h"
#include "game/world/map/map_pet_behaviour.h"
#include "support/magic.h"
#include "support/session.h"

namespace {

using Pet::RoomPetBehaviour;
using Breed = PetTypes::Breed;
using State = PetTypes::State;
using Cloud = MoodCloud::CloudState;

// Puts pets with a special power into a room or onto the map and checks that cloud, portal, balls
// and invisibility follow what the pet does, also when it is interrupted. A room test builds a
// Room for one scene and breed, reads the power's controller through specialPower, hatches the pet
// and then sets needs or states by hand. The map test starts a Driver itself, writes saves and
// finds the controllers in the scene. Pets act by themselves in between, so the tests wait for
// conditions with a limit in seconds.
class MagicPets : public testing::Test {
 protected:
  // Belongs to the fixture, so it is made anew for each test and outlives the Room or Driver that
  // keeps its saves there.
  const TemporaryFolder data{"magic-pets"};

  class Room : public MagicRoom {
   public:
    // The tutorial step is kept in two places, the saved stat and a static field that outlives a
    // single room. Both are moved to the last step, so that they agree.
    Room(const std::filesystem::path& data, const std::string& scene, Breed breed) : MagicRoom(data, scene, breed) {
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
      RoomPetBehaviour::tutorialProgress = RoomPetBehaviour::MAX_TUTORIAL_STEP;
      Furnish();
    }
    void Hatch() {
      MagicRoom::Hatch();
      // A freshly hatched pet may still be busy, and a test that sets its state now would mix with
      // that.
      EXPECT_TRUE(WaitUntil([&] { return !pet.IsBusy(); }, 6));
    }
    void Wish(State care) {
      // The next need is named by its index, which is the distance of its entry from the start of
      // needs: the third entry gives 2. This holds as long as GetNeed points into that same array.
      pet.SetNextNeedStats(static_cast<int>(pet.GetNeed(care) - pet.needs.data()));
      pet.GetNeed(care)->value = 0;
    }
    // By its body, as a child does.
    void Take() {
      // The touch point is worked out from the camera, so the pet must be in view and the camera
      // settled for a frame before WorldToScreen is asked.
      CameraMovementController::instance->UpdateHorizontalPosition(pet.Position().x);
      Frames(1);
      const Vec2 body(Camera::Main()->WorldToScreen(pet.GetAnimControl()->object().ToWorld({0, 1, 0})));
      Press(body);
      Wait(0.5f);  // a shorter touch only pets it
      // The finger stays down at the end: the caller can look at the pet in the hand and has to
      // call Release itself.
      MoveTo(body + Vec2(20, -40));
      Frames(1);
    }
  };
};

}  // namespace

TEST_F(MagicPets, TheCloudShowsHowTheCatFeels) {
  Session([&] {
    Room room(data, "CatRoom", Breed::moodiCat);
    auto& cloud = *dynamic_cast<MoodCloudController*>(room.pet.specialPower.get());
    room.Look("cloud-egg");
    room.Hatch();
    room.Wait(1.5f);
    EXPECT_EQ(cloud.GetCloudState(), Cloud::Happy);
    room.Look("cloud-happy");
    // Returns the pages by value, so happyFur stays as it was while the skin changes, and the
    // later comparison is with the old coat.
    const auto fur = [&] { return room.pet.GetDefaultSkin()->pages; };
    const auto happyFur = fur();

    room.Wish(State::Eating);
    // The bubble is the sign that the cat has noticed its need, so the mood is read only after it
    // has appeared.
    ASSERT_TRUE(room.WaitUntil([&] { return cloud.needBubble->IsActiveInHierarchy(); }, 5));
    EXPECT_EQ(cloud.GetCloudState(), Cloud::Sad);
    EXPECT_TRUE(room.WaitUntil([&] { return fur() != happyFur; }, 10)) << "its coat changes too";
    room.Wait(1);
    room.Look("cloud-sad");

    const auto isContent = [&] { return !cloud.needBubble->IsActiveInHierarchy(); };
    // Ends the wish. The bubble has to be gone before the next one, or the wait for it would
    // succeed at once and the mood would still be read from the old need.
    room.pet.LockAllStats(nullptr);
    ASSERT_TRUE(room.WaitUntil(isContent, 5));
    EXPECT_EQ(cloud.GetCloudState(), Cloud::Happy);
    room.Wish(State::Sleeping);
    ASSERT_TRUE(room.WaitUntil([&] { return !isContent(); }, 5));
    EXPECT_EQ(cloud.GetCloudState(), Cloud::Sleepy);
    room.Wait(1);
    room.Look("cloud-sleepy");

    room.pet.LockAllStats(nullptr);
    ASSERT_TRUE(room.WaitUntil(isContent, 5));
    cloud.PlayHeartParticleSequence();
    EXPECT_TRUE(cloud.heartParticles->IsPlaying());
    room.Wait(1.5f);
    room.Look("cloud-love");
    // Another mood ends the hearts at once: no frame passes between this call and the check.
    cloud.SetToSad();
    EXPECT_FALSE(cloud.heartParticles->IsPlaying());

    room.GrowUp();
    cloud.SetToHappy();
    // A jump of 8 units with a single frame to follow it. A cloud that merely drifted after its
    // cat would still be far more than 0.1 away.
    room.pet.SetPosition(room.pet.Position() - Vec3(8, 0, 0));
    room.Frames(1);
    EXPECT_LT(glm::distance(cloud.cloudTransform->Position(), cloud.followTransform->Position()), 0.1f) << "left behind";
    room.Wait(1);
    room.Look("cloud-grown");
    EXPECT_EQ(engine::Log::ErrorCount(), 0);
  });
}

TEST_F(MagicPets, SomethingGoodComesOutOfThePortal) {
  Session([&] {
    Room room(data, "DogRoom", Breed::portoDog);
    auto& portal = *dynamic_cast<PortalController*>(room.pet.specialPower.get());
    room.Hatch();
    // Starts one portal turn. It first waits out whatever the last turn led to, then locks the
    // needs, so that no wish cuts in, and returns when the portal is open.
    const auto begin = [&] {
      ASSERT_TRUE(room.WaitUntil([&] { return !room.pet.IsBusy(); }, 30));
      room.pet.LockAllStats(nullptr);
      room.pet.SetState(State::Portal);
      ASSERT_TRUE(room.WaitUntil([&] { return portal.IsOpen(); }, 4));
    };
    // A child always gets a ball and goes after it.
    begin();
    room.Wait(0.8f);
    room.Look("portal-child");
    // Either ball will do, as which one comes differs from turn to turn. The state after walking
    // is asked because the dog is still on its way.
    EXPECT_TRUE(room.WaitUntil(
        [&] {
          return room.pet.GetStateAfterWalking() == State::PlayingWithMiniBall ||
                 room.pet.GetStateAfterWalking() == State::InteractingWithBall;
        },
        4));
    room.Wait(0.3f);
    room.Look("portal-ball");
    EXPECT_FALSE(portal.IsOpen());

    room.GrowUp();
    int treats = 0;
    for (int turn = 0; turn < 4; ++turn) {
      // Read before the turn, this tells what the coming turn will bring; begin() moves it on to
      // the next. Four turns thus hold two treats, whichever kind comes first.
      const bool isTreat = portal.ShouldPlayTreatSequence();
      begin();
      EXPECT_NE(portal.ShouldPlayTreatSequence(), isTreat) << "they alternate";
      if (isTreat) {
        ++treats;
        EXPECT_TRUE(room.WaitUntil([&] { return portal.treat->IsActive(); }, 4));
        room.Wait(0.1f);
        room.Look("portal-treat-" + std::to_string(turn));
      }
      EXPECT_TRUE(room.WaitUntil([&] { return room.pet.GetCurrentState() != State::Portal; }, 8));
      EXPECT_FALSE(portal.IsOpen());
    }
    EXPECT_EQ(treats, 2);
    EXPECT_EQ(engine::Log::ErrorCount(), 0);
  });
}

TEST_F(MagicPets, TheBigBallFallsOutOfThePortalAndIsKicked) {
  Session([&] {
    Room room(data, "DogRoom", Breed::portoDog);
    BallController& ball = *dynamic_cast<PortalController*>(room.pet.specialPower.get())->ballController;
    room.Hatch();
    const auto fetches = [&] { return room.pet.GetStateAfterWalking() == State::InteractingWithBall; };
    // The small ball may come several times in a row, so the big one gets twelve turns to appear.
    // The pet stays a child here, as a child gets a ball each time.
    for (int turn = 0; turn < 12 && !fetches(); ++turn) {
      ASSERT_TRUE(room.WaitUntil([&] { return !room.pet.IsBusy(); }, 40));
      room.pet.LockAllStats(nullptr);
      room.pet.SetState(State::Portal);
      // Waits just for the end of the portal state. The loop then asks fetches() while the dog is
      // still walking to the ball; waiting until it is idle would miss that.
      ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetCurrentState() != State::Portal; }, 12));
    }
    ASSERT_TRUE(fetches()) << "only small ones came";
    const Vec3 came = ball.object().Position();
    EXPECT_GT(came.y, 0.5f);
    EXPECT_TRUE(room.WaitUntil([&] { return ball.object().Position().y < 0.05f; }, 3)) << "it hangs in the air";
    MagicRoom::Look(room, ball.object(), "portal-big-ball");
    EXPECT_TRUE(room.WaitUntil([&] { return ball.objectDragController->WasObjectProperlyPlaced(); }, 20));
    // Height is multiplied away, so the fall alone doesn't count: from (3, 1, 4) straight down to
    // (3, 0, 4) the distance is 0, and the ball has to roll more than 1 unit to pass.
    EXPECT_GT(glm::distance(ball.object().Position() * Vec3(1, 0, 1), came * Vec3(1, 0, 1)), 1) << "the dog doesn't play with it";
    EXPECT_NEAR(ball.object().Position().y, 0, 0.01f);
  });
}

TEST_F(MagicPets, MayBeTakenAtAnyMoment) {
  Session([&] {
    Room room(data, "DogRoom", Breed::portoDog);
    auto& portal = *dynamic_cast<PortalController*>(room.pet.specialPower.get());
    room.Hatch();
    room.GrowUp();
    for (int attempt = 0; attempt < 25; ++attempt) {
      ASSERT_TRUE(room.WaitUntil([&] { return !room.pet.IsBusy(); }, 40)) << EnumName(room.pet.GetCurrentState());
      room.pet.LockAllStats(nullptr);
      room.pet.SetState(State::Portal);
      // A random moment of up to 7 seconds lets the 25 attempts catch the dog before the portal
      // opens, while it is open and after it has closed.
      room.Wait(Random::Range(0.0f, 7.0f));
      // Must be read before Take, which changes the state. If the turn was over already, the dog
      // may be at something else and needn't end up dragged, but the portal has to be shut in both
      // cases.
      const bool wasAtIt = room.pet.GetCurrentState() == State::Portal;
      room.Take();
      if (wasAtIt) {
        EXPECT_EQ(room.pet.GetCurrentState(), State::Dragged);
      }
      EXPECT_FALSE(portal.IsOpen());
      room.Release();
    }
    EXPECT_TRUE(room.WaitUntil([&] { return !room.pet.IsBusy(); }, 40));
    room.pet.specialPower = nullptr;  // no more of them
    // Asks the whole active scene, so a ball left over from any of the interrupted turns counts.
    EXPECT_TRUE(room.WaitUntil([&] { return engine::Scenes::Active().GetAll<MiniBall>().empty(); }, 60)) << "balls stay behind";
    EXPECT_EQ(engine::Log::ErrorCount(), 0);
  });
}

TEST_F(MagicPets, TakeTheirMagicToTheMap) {
  Session([&] {
    engine::Driver play({.draw = MagicRoom::WantsPictures(), .scene = "MainMap", .seed = 5, .data = data});
    for (Breed breed : {Breed::moodiCat, Breed::portoDog, Breed::galaxyCat, Breed::rainbowCorgi, Breed::glitterBunny}) {
      DataManager::SaveData(PetTypes::RecordKey(EnumName(breed)), PetData());
      SavedStats::SetStat(EnumName(breed) + "_" + Stats::PREVIOUSLY_HATCHED, 1);
      SavedStats::SetStat(EnumName(breed) + "_" + Stats::ADULT_TRANSITION_CONFIRMED, 1);
    }
    // The map was opened before the five pets were saved, so it is loaded again to show them.
    ScenesManagement::instance->LoadScene(Scenes::MainMap, false);
    play.Wait(3);
    const auto isThere = [&](const char* name) { return play.Find(name) && play.Find(name)->IsActiveInHierarchy(); };
    for (const char* name : {"Pets/MoodiCat/moodiCat", "Pets/PortoDog/portoDog", "Pets/GalaxyCat/galaxyCat",
                             "Pets/RainbowCorgi/rainbowCorgi", "Pets/GlitterBunny/glitterBunny"})
      EXPECT_TRUE(isThere(name)) << name;

    auto& cloud = *play.Find("Pets/MoodiCat/Mood Cloud")->Get<MapMoodCloudController>();
    // On the map the cloud may trail behind its cat, so the limit is taken from its own
    // maxDistance.
    EXPECT_LT(glm::distance(cloud.cloudTransform->Position(), cloud.followTransform->Position()), 2 * cloud.maxDistance);
    const auto picture = [&](const char* pet, const char* name) { MagicRoom::Look(play, *play.Find(pet), name); };
    picture("Pets/MoodiCat/moodiCat", "map-cloud");
    cloud.pet->SetOnlyState(State::TreeSlide);
    // After SetOnlyState the test calls the cloud's handler itself; for SetState below it doesn't.
    cloud.OnPetStateChanged(*cloud.pet);
    play.Wait(0.2f);
    EXPECT_EQ(cloud.animControl->GetAlpha(), 0) << "no cloud in the tree";
    cloud.pet->SetState(State::Idling);
    play.Wait(1.2f);
    EXPECT_EQ(cloud.animControl->GetAlpha(), 1);

    auto& portal = *play.Find("Pets/PortoDog/Portal")->Get<MapPortalController>();
    play.Find("Pets/PortoDog/portoDog")->Get<PetBehaviour>()->SetState(State::Idling);  // or its steps would go on
    // The portal on the map is opened by the animation: the state stays Idling, and nothing but
    // the animation is set here.
    portal.petAnimControl->SetAnimation("adult00idleSpecialPortoDog", 0);
    EXPECT_TRUE(play.WaitUntil([&] { return portal.IsOpen(); }, 4));
    play.Wait(0.8f);
    picture("Pets/PortoDog/portoDog", "map-portal");
    EXPECT_TRUE(play.WaitUntil([&] { return !portal.IsOpen(); }, 8));

    // A tap makes them do something else: neither rain nor a portal stays.
    const auto interrupt = [&](const char* name, float place, const std::function<bool()>& showsIt) {
      auto& pet = *play.Find(name)->Get<MapPetBehaviour>();
      // Asked again and again by WaitUntil. While the pet is busy it is left alone, and once free
      // it is sent into its special idle, unless that is playing already, so it isn't restarted
      // each time.
      const auto begin = [&] {
        const std::string& magic = pet.animNames.idle.idleSpecial;
        if (!pet.IsBusy() && !pet.GetAnimControl()->IsAnimationPlaying(0, magic)) pet.SetToSpecificIdle(magic);
        return showsIt();
      };
      ASSERT_TRUE(play.WaitUntil(begin, 60)) << name;
      pet.SetPosition({place, 0, 1.5f});  // before all others
      CameraMovementController::instance->UpdateHorizontalPosition(pet.Position().x);
      play.Frames(2);
      play.TapAt(Vec2(Camera::Main()->WorldToScreen(pet.GetAnimControl()->object().ToWorld({0, 1, 0}))));
      EXPECT_TRUE(play.WaitUntil([&] { return !showsIt(); }, 0.8f)) << name;  // or it would end by itself
    };
    interrupt("Pets/PortoDog/portoDog", 16, [&] { return portal.IsOpen(); });
    // The cat's special idle shows as a mood other than Happy, so the tap has to bring Happy back.
    interrupt("Pets/MoodiCat/moodiCat", 21, [&] { return cloud.GetCloudState() != Cloud::Happy; });

    auto& vanishing = *play.Find("Pets/GlitterBunny/glitterBunny")->Get<InvisibilityController>();
    PetBehaviour& bunny = *vanishing.petBehaviour;
    bunny.SetState(State::InvisibilityTransition);
    EXPECT_TRUE(play.WaitUntil([&] { return vanishing.IsInvisible; }, 6));
    play.Wait(0.5f);
    picture("Pets/GlitterBunny/glitterBunny", "map-vanished");
    EXPECT_TRUE(play.WaitUntil([&] { return bunny.GetCurrentState() != State::InvisibilityTransition; }, 10));
    // As with the cloud in the tree, the state is set alone and the handler is called by hand. The
    // bunny must be visible again within that call.
    bunny.SetOnlyState(State::Seesaw);
    vanishing.OnPetStateChanged(bunny);
    EXPECT_FALSE(vanishing.IsInvisible) << "nobody sees it ride";
    EXPECT_EQ(engine::Log::ErrorCount(), 0);
  });
}
