// Dressing up, played like a child would, in the dog room with its real content.

#include "engine/play/driver.h"
#include "engine/skeleton/data.h"
#include "game/core/branches.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/stats.h"
#include "game/core/time_away.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/pets/wardrobe/dressup_companions.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "support/company.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

using Names = std::vector<std::string>;

// Plays each test as one or more sessions of the real game. Every session ends with its Play call,
// so whatever a later Play of the same test finds has come through the save folder.
class Wardrobe : public testing::Test {
 protected:
  // It belongs to the fixture, which googletest makes anew for each test: sessions within a test
  // share their saves, while no test sees those of another.
  const TemporaryFolder data{"wardrobe"};

  // In the dog room with a hatched puppy, and far enough for the dress-up button, which the player knows already.
  void Play(const std::function<void(engine::Driver&)>& play, bool knowsButton = true) {
    // An ASSERT that fails in this lambda returns from the lambda only. The play itself isn't run
    // then, as it's the last step in here.
    Session([&] {
      engine::Driver driver({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "DogRoom", .seed = 5, .data = data});
      driver.Wait(1.6f);
      driver.Tap("Club/Frame/Bar/PlayButton");
      ASSERT_TRUE(driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      OpenAllGifts();
      MakePetsShy();
      // Written before the game has time to run on, so that the introduction of the button is
      // still to come. All other plays write 1 further down instead.
      if (!knowsButton) SavedStats::SetStat(Stats::DRESSUP_PANEL_SHOWN, 0);
      driver.Wait(1);
      // A later session of the same test may find the puppy hatched already, and then there is
      // nothing to tap, so the stage decides.
      if (Puppy().stage == PetTypes::Stage::Baby) driver.Tap("Pets/Retriever/Body/Interface/Hatch");
      ASSERT_TRUE(driver.WaitUntil([] { return Puppy().IsAvailableForDressup(); }, 10));
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, Pet::RoomPetBehaviour::MAX_TUTORIAL_STEP);  // the closet is shut until then
      // The step is held in this static as well as in the saved stat, so both are set to the same
      // value.
      Pet::RoomPetBehaviour::tutorialProgress = Pet::RoomPetBehaviour::MAX_TUTORIAL_STEP;
      Puppy().LockAllStats(nullptr);  // a pet that waits for its food doesn't wander
      if (knowsButton) SavedStats::SetStat(Stats::DRESSUP_PANEL_SHOWN, 1);
      // The level, the tutorial step and the panel stat all have to stand before
      // TryToEnableButtons is called, or it would decide without them.
      RoomContract::setLevel(4);
      ButtonsController::instance->TryToEnableButtons();
      driver.Wait(1);
      play(driver);
    });
  }
  // Looked up on every call, because each session has a puppy of its own. If the room holds no
  // pet, at() throws instead of handing out a bad reference.
  static Pet::RoomPetBehaviour& Puppy() { return *Pet::RoomPetBehaviour::PetsInRoom().at(0); }
  // What the pet keeps, without the things it only tries on, which are in the preview list. The
  // order counts in comparisons: a thing put on later stands further back.
  static const Names& Worn() { return *Puppy().GetOriginAttachments(); }
  // Counts the pieces that the skeleton's skin has replaced. It tells whether the clothes have
  // reached the picture of the pet, which the list from Worn alone can't show.
  static int PiecesShown() {
    return static_cast<int>(Puppy().petAnimationsController->GetSkeletonAnimation()->Pose().Skin()->replaced.size());
  }

  // Goes from the room into the wardrobe. The second tap depends on whether a branch is active
  // after a short wait, since a tap too many would land in a wardrobe that is already opening.
  static void Enter(engine::Driver& play) {
    play.Tap("HUD/Frame/Dress Up");
    play.Wait(0.3f);
    if (!ActiveBranch::IsAnyBranchActive()) play.Tap("HUD/Frame/Dress Up");  // the first tap showed who hides there
    // Cards are tapped right after this, so the way in has to be over: the checks below want the
    // branch active and the controller taking input again.
    play.Wait(2.2f);
    ASSERT_TRUE(ActiveBranch::IsDressupBranchActive());
    ASSERT_FALSE(DressUp::DressupController::instance->GetBlockInput());
  }
  // Ends a visit with the Done button and wants the room's camera enabled again, which shows that
  // control has gone back to the room.
  static void Leave(engine::Driver& play) {
    play.Tap("Wardrobe/Interface/Frame/Done");
    play.Wait(2.2f);
    ASSERT_FALSE(ActiveBranch::IsDressupBranchActive());
    ASSERT_TRUE(CameraMovementController::instance->IsEnabled());
  }
  // The card is named from the tray on, with its page: "Hats/Cards/hat-1" taps
  // "Wardrobe/Interface/Frame/Tray/Hats/Cards/hat-1". The wait lets the tap take effect before a
  // test reads the lists.
  static void TapCard(engine::Driver& play, const std::string& card) { play.Tap("Wardrobe/Interface/Frame/Tray/" + card), play.Wait(0.2f); }
};

// Somebody else to dress, so that there is a choice.
class Doll : public DressupCharacter {
 public:
  PetTypes::Breed breed = PetTypes::Breed::dalmatian;
  // Two lists of their own from the start. Were they one shared list, trying something on would
  // change what the doll keeps.
  Clothes origin = std::make_shared<Names>(), preview = std::make_shared<Names>();
  std::shared_ptr<engine::SkinData> skin;
  Ref<PetCompanion> companion;
  // Set by PrepareForDressUp and cleared by ReturnFromDressUp, so a test can see whether the
  // wardrobe has sent the doll back.
  bool isDressingUp = false;

  bool IsAvailableForDressup() override { return true; }
  void PrepareForDressUp(Vec3, PetTypes::Rotation) override { isDressingUp = true; }
  void ReturnFromDressUp() override { isDressingUp = false; }
  void SetRotation(PetTypes::Rotation) override {}
  PetTypes::Rotation GetRotationEnum() override { return PetTypes::Rotation::Left; }
  // Copies the names and leaves the pointers alone, so that the two lists stay apart and whoever
  // holds the preview list sees the change.
  void ResetPreviewAttachments() override { *preview = *origin; }
  Clothes GetOriginAttachments() override { return origin; }
  Clothes GetPreviewAttachments() override { return preview; }
  Object& GetTransform() override { return object(); }
  PetTypes::Breed GetBreed() const override { return breed; }
  std::shared_ptr<engine::SkinData>& GetDefaultSkin() override { return skin; }
  // A doll has no skeleton to animate, so whoever asks for the controller gets null.
  AnimationsController* GetAnimControl() override { return nullptr; }
  PetCompanion* GetAttachedCompanion() override { return companion.get(); }
  // Defined below Frog, since adding a Frog needs the whole class to be known.
  void SetAttachedCompanion(int kind) override;
  void RemoveAttachedCompanion() override { companion = nullptr; }
};

// The least a companion can be: it has a breed and does nothing else. The companion test needs
// only to see whose it is.
class Frog : public PetCompanion {
 public:
  // The same breed as the button in the companion test has, so the wardrobe can match the two.
  int Breed() const override { return static_cast<int>(CompanionBreed::Frog1); }
  bool Flies() const override { return false; }
  void SetState(PetTypes::State) override {}
  void SetUseTeleport(bool) override {}
  void TeleportToPet(bool) override {}
  void TeleportToPos(Vec3) override {}
  void MoveFromScene() override {}
  void PrepareForDressup() override {}
  void SetRotation(PetTypes::Rotation) override {}
  void ResetToSleep() override {}
  void JumpOutOfBed() override {}
  void FinishAction() override {}
  void PrepareForBirthday() override {}
  void OnEmotionChange(Emotion) override {}
  void OnHandleAction(PetTypes::State) override {}
  void Remove() override {}
};
// Whatever kind is asked for, the doll gets a frog, so the test may pass 0.
void Doll::SetAttachedCompanion(int) { companion = object().Add<Frog>(); }

}  // namespace

// Follows one list of clothes through replacing, slipping, adding and taking off, then reads it
// again in a second session on the same folder.
TEST_F(Wardrobe, PetsKeepOnWhatTheyTookAndWearItTheNextDay) {
  Play([](engine::Driver& play) {
    Enter(play);
    TapCard(play, "Hats/Cards/hat-1");
    EXPECT_EQ(Worn(), Names{"hat-1"});
    TapCard(play, "Hats/Cards/hat-2");
    EXPECT_EQ(Worn(), Names{"hat-2"}) << "two hats at once";
    const Vec2 card = play.ScreenPlace("Wardrobe/Interface/Frame/Tray/Hats/Cards/hat-1");
    play.Press(card);
    // Ten steps of 3 move the finger 30 to the left while it's down. That still has to count as a
    // tap on hat-1, which takes the place of hat-2.
    for (int i = 1; i <= 10; ++i) play.MoveTo(card - Vec2(3, 0) * static_cast<float>(i));
    play.Release();
    EXPECT_EQ(Worn(), Names{"hat-1"}) << "the list took the finger over, which has only slipped";
    play.Wait(1);
    TapCard(play, "Hats/Cards/hat-2");
    play.Tap("Wardrobe/Interface/Frame/Tabs/Glasses");
    play.Wait(0.2f);
    TapCard(play, "Glasses/Cards/glasses-1");
    // Hat and glasses take different places, so both stay on. The brackets around the names are
    // needed, as the macro would otherwise split them at the comma.
    EXPECT_EQ(Worn(), (Names{"hat-2", "glasses-1"}));
    play.Tap("Wardrobe/Interface/Frame/Tabs/Hats");
    play.Wait(0.2f);
    TapCard(play, "Hats/Cards/hat-2");
    EXPECT_EQ(Worn(), Names{"glasses-1"}) << "a second tap takes it off";
    // The hat goes on after the glasses this time, so the list is now glasses-1, hat-1, the order
    // in which the second session expects it.
    TapCard(play, "Hats/Cards/hat-1");
    Leave(play);
    EXPECT_EQ(PiecesShown(), 2);
  });
  // Nobody enters the wardrobe here: the list and the pieces on the skeleton must both come back
  // from the save as the room loads.
  Play([](engine::Driver&) {
    EXPECT_EQ(Worn(), (Names{"glasses-1", "hat-1"}));
    EXPECT_EQ(PiecesShown(), 2);
  });
}

TEST_F(Wardrobe, IsEnteredFromTheIntroductionOfItsButton) {
  const auto play = [](engine::Driver& play) {
    const Object& introduction = *play.Find("HUD/Dress Up Introduction");
    // The pointer comes some time after the room has opened, and Enter taps only once it's there,
    // as a player who follows it would.
    ASSERT_TRUE(play.WaitUntil([&] { return introduction.Find("Pointer")->IsActive(); }, 5));
    play.Wait(0.5f);
    Enter(play);
    EXPECT_FALSE(introduction.IsActive());
    Leave(play);
    EXPECT_TRUE(play.Find("HUD/Frame/Dress Up")->IsActiveInHierarchy());
  };
  // With false the stat for the button starts at 0, and without that the introduction wouldn't
  // turn up.
  Play(play, false);
}

// Tells free things from those with a price: hat-1 is worn at the first tap, while hat-7 goes only
// into the preview list until Buy is tapped with enough coins.
TEST_F(Wardrobe, ThingsAreTriedOnFirstAndPaidOnceWithEnoughCoins) {
  const auto money = [] { return PlayerController::player->GetMoney(); };
  // Returns a copy of the preview list, so each check has the state of that moment.
  const auto shows = [] { return *Puppy().GetPreviewAttachments(); };
  const auto pay = [](engine::Driver& play) { play.Tap("Wardrobe/Interface/Frame/Offer/Buy"), play.Wait(0.2f); };
  Play([&](engine::Driver& play) {
    const Object& offer = *play.Find("Wardrobe/Interface/Frame/Offer/Buy");
    Enter(play);
    TapCard(play, "Hats/Cards/hat-1");
    EXPECT_FALSE(offer.IsActive());
    TapCard(play, "Hats/Cards/hat-7");
    EXPECT_EQ(shows(), Names{"hat-7"});
    // There aren't enough coins yet, so this tap must change nothing: hat-1 stays the one kept,
    // and hat-7 stays tried on until its card is tapped again.
    pay(play);
    EXPECT_EQ(Worn(), Names{"hat-1"}) << "kept without coins";
    TapCard(play, "Hats/Cards/hat-7");
    EXPECT_EQ(shows(), Names{"hat-1"}) << "a second tap gives back what it covered";
    EXPECT_FALSE(offer.IsActive());

    TapCard(play, "Hats/Cards/hat-7");
    // The 100 coins are counted in before they are given. With 20 coins at first, before is 120,
    // and 70 must be left once hat-7 has been paid with 50.
    const int before = money() + 100;
    PlayerController::instance->PerformMoneyAddition(100);
    pay(play);
    EXPECT_EQ(Worn(), Names{"hat-7"});
    EXPECT_FALSE(offer.IsActive());
    // Off and on again. The hat is owned by now, so the second tap puts it straight on and no
    // coins may go.
    TapCard(play, "Hats/Cards/hat-7");
    TapCard(play, "Hats/Cards/hat-7");
    EXPECT_EQ(Worn(), Names{"hat-7"});
    EXPECT_EQ(money(), before - 50) << "paid twice";
    TapCard(play, "Hats/Cards/hat-8");
    EXPECT_EQ(money(), before - 50) << "only tried on";
    Leave(play);
    // Leaving has to put the preview back to what is kept, so hat-8, tried on but not bought, is
    // gone from it.
    EXPECT_EQ(shows(), Names{"hat-7"}) << "left without paying";
  });
  // Having bought the hat must outlast the session too, not just wearing it: taking it off and
  // putting it on again leaves the coins as they were.
  Play([&](engine::Driver& play) {
    EXPECT_EQ(Worn(), Names{"hat-7"});
    const int before = money();
    Enter(play);
    TapCard(play, "Hats/Cards/hat-7");
    EXPECT_EQ(Worn(), Names{});
    TapCard(play, "Hats/Cards/hat-7");
    EXPECT_EQ(Worn(), Names{"hat-7"});
    EXPECT_EQ(money(), before);
  });
}

TEST_F(Wardrobe, LeadsToWhatIsNewWhereverItHangs) {
  Play([](engine::Driver& play) {
    // Any value but 1 counts as new, also that of a hat whose stat was never written.
    const auto isNew = [](const char* hat) { return SavedStats::GetStat(std::string(hat) + Stats::EQUIPABLE_SEEN_SUFFIX) != 1; };
    const Object& badge = *play.Find("HUD/Frame/Dress Up/New");
    const Object& arrow = *play.Find("Wardrobe/Interface/Frame/Tray/More");
    // Both are given before the wardrobe opens, so that it has two unseen hats to choose between
    // when it decides where the tray begins.
    for (const char* hat : {"hat-14", "hat-10"}) PlayerController::player->AddPurchasedItem(hat);
    Enter(play);
    play.Wait(1.5f);
    // The tray has to open at hat-14 by itself, which marks it as seen. The other hat hangs
    // elsewhere and stays new, so the More arrow must still show.
    EXPECT_FALSE(isNew("hat-14")) << "it hangs out of sight";
    EXPECT_TRUE(isNew("hat-10"));
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/wardrobe.png");
    ASSERT_TRUE(arrow.IsActive());
    play.Tap("Wardrobe/Interface/Frame/Tray/More");
    play.Wait(1.5f);
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/more.png");
    EXPECT_FALSE(isNew("hat-10"));
    EXPECT_FALSE(arrow.IsActive());
    // The badge speaks for all tabs, so the other two are opened as well before it has to be
    // clear.
    for (const char* tab : {"Glasses", "Scarves"}) play.Tap(std::string("Wardrobe/Interface/Frame/Tabs/") + tab), play.Wait(1);
    Leave(play);
    EXPECT_EQ(badge.Get<Image>()->color.a, 0) << "all has been seen";
  });
}

TEST_F(Wardrobe, ArrowsTurnTheTrayToBothEnds) {
  Play([](engine::Driver& play) {
    Enter(play);
    const std::string tray = "Wardrobe/Interface/Frame/Tray/";
    const Object &back = *play.Find(tray + "Back"), &onward = *play.Find(tray + "Onward");
    play.Wait(0.5f);
    EXPECT_FALSE(back.IsActive());
    // Onward comes first, since Back shows only after the tray has been turned away from its
    // beginning.
    for (const auto& [arrow, name] : {std::pair(&onward, "Onward"), std::pair(&back, "Back")}) {
      ASSERT_TRUE(arrow->IsActive()) << name;
      // Twelve taps at most: an arrow that never hides then fails the check below instead of
      // keeping the test here for good.
      for (int taps = 0; arrow->IsActive() && taps < 12; ++taps) play.Tap(tray + name), play.Wait(0.8f);
      EXPECT_FALSE(arrow->IsActive()) << name << " never reaches the end";
    }
    EXPECT_TRUE(onward.IsActive());
  });
}

TEST_F(Wardrobe, EveryVisitEndsInTheRoomAsItWasAndTellsItsTimeOnce) {
  Play([](engine::Driver& play) {
    engine::Tracked listener;
    int told = 0;
    // The count runs on over all visits, so after visit 2 it must be exactly 2. A visit that told
    // its time twice would show at once.
    TimeAway::onPassed.Add(listener, [&](float) { ++told; });
    for (int visit = 1; visit <= 3; ++visit) {
      Enter(play);
      EXPECT_FALSE(play.Find("HUD/Frame/Map")->IsActiveInHierarchy());
      play.Tap("Wardrobe/Interface/Frame/Done");
      // The first tap is already leading out, so this one must neither end the visit a second time
      // nor tell the time again.
      play.Tap("Wardrobe/Interface/Frame/Home");  // impatient fingers
      play.Wait(2.2f);
      EXPECT_FALSE(ActiveBranch::IsDressupBranchActive());
      EXPECT_EQ(told, visit);
      EXPECT_TRUE(play.Find("HUD/Frame/Map")->IsActiveInHierarchy());
      EXPECT_FALSE(Puppy().IsInDressUp());
      EXPECT_NEAR(Puppy().Position().y, 0, 0.01f);
      EXPECT_NEAR(CameraMovementController::instance->GetCurrentPosition().y, 20.625f, 0.01f);
      // The puppy chooses for itself when to walk, which is why the wait is so long. It shows that
      // the pet has gone back to its own life after the visit.
      EXPECT_TRUE(play.WaitUntil([] { return Puppy().IsPetWalkingOrFlying(); }, 60)) << "the puppy doesn't live on";
    }
  });
}

TEST_F(Wardrobe, ArrowsLeadRoundAllPetsAndWhatIsOnlyShownStaysBehind) {
  Play([](engine::Driver& play) {
    DressUp::DressupController& wardrobe = *DressUp::DressupController::instance;
    Doll &first = Object::Create("First").Add<Doll>(), &second = Object::Create("Second").Add<Doll>();
    second.breed = PetTypes::Breed::bernese;
    // The arrows follow this order and go round at its ends: from the puppy Next leads to second,
    // then on to first, and Previous from there back to second.
    wardrobe.pets = {&first, &Puppy(), &second};
    wardrobe.ExecuteActionSequence(Puppy());  // the player has carried it here
    play.Wait(2.2f);
    EXPECT_EQ(wardrobe.GetSelectedPet(), &Puppy());
    const auto next = [&](const char* arrow) { play.Tap(std::string("Wardrobe/Interface/Frame/") + arrow), play.Wait(1); };
    next("Next");
    EXPECT_EQ(wardrobe.GetSelectedPet(), &second);
    // The hat is only shown on second, whose own list stays empty. Moving on to another pet must
    // therefore leave its preview empty again.
    wardrobe.SetAttachmentPreview(DressUp::Attachment("hat-4"), false);
    EXPECT_EQ(*second.preview, Names{"hat-4"});
    next("Next");
    EXPECT_EQ(wardrobe.GetSelectedPet(), &first);
    EXPECT_EQ(*second.preview, Names{});
    next("Previous");
    EXPECT_EQ(wardrobe.GetSelectedPet(), &second);
    // With no such pet there is no change to wait for, so input must not stay blocked.
    wardrobe.ChoosePetByBreed(PetTypes::Breed::pinkBunny);  // nobody here
    EXPECT_FALSE(wardrobe.GetBlockInput());
    wardrobe.ChoosePetByBreed(PetTypes::Breed::retriever);
    play.Wait(0.1f);
    // The pet that is being left vanishes while the change is still under way, and the change must
    // reach the puppy all the same.
    second.object().Destroy();
    play.Wait(1);
    EXPECT_EQ(wardrobe.GetSelectedPet(), &Puppy());
    Leave(play);
    EXPECT_FALSE(first.isDressingUp);
  });
}

TEST_F(Wardrobe, ACompanionLeavesItsPetOnlyWhenThePlayerSaysSo) {
  Play([](engine::Driver& play) {
    DressUp::DressupController& wardrobe = *DressUp::DressupController::instance;
    Doll &has = Object::Create("Has").Add<Doll>(), &wants = Object::Create("Wants").Add<Doll>();
    has.breed = PetTypes::Breed::bernese;
    has.SetAttachedCompanion(0);
    // Enter comes only after the lists are filled by hand, so the wardrobe opens with wants, the
    // first of the two, while has owns the frog.
    wardrobe.pets = {&wants, &has};
    auto& button = Object::Create("Frog").Add<DressupCompanionSelectionButton>();
    button.companionBreed = CompanionBreed::Frog1;
    wardrobe.companionSelectionButtons = {&button};
    auto& question = Object::Create("Question").Add<DressUp::CompanionSwitchPanel>();
    // Closed at first, so that finding it active later proves the wardrobe has asked.
    question.object().SetActive(false);
    wardrobe.switchPanel = &question;
    Enter(play);

    wardrobe.SetCompanion(button);
    EXPECT_TRUE(question.object().IsActive());
    question.OnCancelButton();
    EXPECT_TRUE(has.companion);
    EXPECT_FALSE(wants.companion);
    // Cancelling has changed nothing, so the same question can come once more. Confirming it moves
    // the frog from one pet to the other.
    wardrobe.SetCompanion(button);
    question.OnConfirmButton();
    EXPECT_FALSE(has.companion);
    EXPECT_TRUE(wants.companion);
    // Tapping the companion of the pet in front sends it away, as a second tap does with a hat.
    wardrobe.SetCompanion(button);  // it has it already
    EXPECT_FALSE(wants.companion);
  });
}

// The place is the word before the first hyphen or space, so "hat 4 (Christmas)" and "hat-13" shut
// each other out, while a scarf goes with either.
TEST(WardrobeNames, TellWhichThingsTakeTheSamePlace) {
  const struct {
    const char *name, *slot;
  } cases[] = {{"hat-2", "hat"}, {"hat-13", "hat"}, {"hat 4 (Christmas)", "hat"}, {"scarf-3 (Easter)", "scarf"}, {"glasses-1", "glasses"}};
  for (const auto& one : cases) EXPECT_EQ(DressUp::DressupController::SlotWord(one.name), one.slot);
}
