/*
 * Takes objects and components through creation, hiding, moving, cloning and destruction and
 * checks which hooks run, and in what order. A Teller writes its hooks into the shared list told,
 * and Told() hands that list over and empties it, so an expectation covers what happened since the
 * list was last emptied. Frame hooks are not written down; they reach just the callback given to
 * MakeTeller. Created, enabled and disabled can come inside the call that causes them, while first
 * runs and the last hooks after Destroy wait for Frames().
 */
#include "engine/scene/running.h"
#include "teller.h"

using namespace engine;

namespace {

class Life : public World {
 protected:
  Life() {
    Start();
    // The list is global, so lines from Start() or an earlier test have to go before the first
    // expectation.
    told.clear();
  }
  int frames = 0;
};

TEST_F(Life, HooksRunInTheirOrderAndTheFirstRunComesBeforeTheFirstFrameStep) {
  Teller& one = MakeTeller("one", nullptr, [](Teller& t, const std::string& hook) {
    // A frame hook adds no line by itself, so the callback writes one, then removes itself to keep
    // later frames out of the list.
    if (hook == "frame") told.push_back(t.Name() + " frame"), t.also = nullptr;
  });
  EXPECT_EQ(Told(), (Lines{"one created", "one enabled"}));
  Frames();
  EXPECT_EQ(Told(), (Lines{"one first run", "one frame"}));
  one.object().SetActive(false);
  one.object().SetActive(true);
  Frames();
  EXPECT_EQ(Told(), (Lines{"one disabled", "one enabled"})) << "created and first run happen once";
}

TEST_F(Life, AnObjectThatIsNotShownYetHasNoHooksButCanBeUsed) {
  Object& box = Object::Create("box");
  box.SetActive(false);
  // With a hidden parent, the SetActive(true) at the end of MakeTeller runs no hook, nor does the
  // switching below. Created and enabled both come when box is shown.
  Teller& inside = MakeTeller("inside", &box);
  inside.word = "w";
  inside.Say(1);
  inside.object().SetActive(false);
  inside.object().SetActive(true);
  Frames();
  EXPECT_EQ(Told(), (Lines{"inside says w1"}));
  box.SetActive(true);
  EXPECT_EQ(Told(), (Lines{"inside created", "inside enabled"}));
}

TEST_F(Life, WhatHidesItselfWhileBeingCreatedGetsNeitherEnabledNorAFirstRun) {
  Teller& shy = MakeTeller("shy", nullptr, [](Teller& t, const std::string& hook) {
    // Hiding inside created stops the activation before enabled. Showing the object later goes on
    // from there and does not repeat created.
    if (hook == "created") t.object().SetActive(false);
  });
  Frames(2);
  EXPECT_EQ(Told(), (Lines{"shy created"}));
  shy.object().SetActive(true);
  Frames();
  EXPECT_EQ(Told(), (Lines{"shy enabled", "shy first run"}));
}

TEST_F(Life, DestroyedThingsReadAsNoneAtOnceAndHaveTheirLastHooksOnce) {
  Teller& parent = MakeTeller("parent");
  Ref<Teller> child = MakeTeller("child", &parent.object());
  Frames();
  told.clear();
  Ref<Object> object = parent.object();
  parent.object().Destroy();
  parent.object().Destroy();
  EXPECT_FALSE(object);
  EXPECT_FALSE(child);
  EXPECT_EQ(Scenes::Active().Find("parent"), nullptr);
  EXPECT_EQ(Told(), Lines{});
  Frames(2);
  // Both disabled hooks come before either ended one, parent first, and the second Destroy adds
  // nothing.
  EXPECT_EQ(Told(), (Lines{"parent disabled", "child disabled", "parent ended", "child ended"}));
}

TEST_F(Life, WhatLivesOnMovesOutOfWhatIsDestroyedBeforeItIsTooLate) {
  struct House : Component {
    Ref<Object> guest;
    int asked = 0;
    // Runs inside Destroy and DestroyNow, also when it is a parent that is being destroyed, and is
    // the last chance to move a child out. The nested Destroy must not ask again, so asked stays
    // 1.
    void OnDestroying() override {
      ++asked;
      guest->SetParent(nullptr);
      object().Destroy();  // harmless
    }
  };
  for (const bool atOnce : {false, true}) {
    Object& street = Object::Create("street");
    House& house = Object::Create("house", &street).Add<House>();
    Teller& guest = MakeTeller("guest", &house.object());
    house.guest = guest.object();
    Frames();
    told.clear();
    if (atOnce) street.DestroyNow();
    else street.Destroy();
    EXPECT_EQ(house.asked, 1);
    Frames();
    EXPECT_TRUE(guest.IsRunning());
    // The guest goes from one shown place to another, which is no hiding, so neither disabled nor
    // enabled may run.
    EXPECT_EQ(Told(), Lines{});
  }
}

TEST_F(Life, AHookMayDestroyItsOwnObjectAtOnce) {
  MakeTeller("gone", nullptr, [](Teller& t, const std::string& hook) {
    // The write to word follows DestroyNow, so the component's memory has to outlast the hook that
    // is still running on it.
    if (hook == "frame") t.object().DestroyNow(), t.word = "memory is still there";
  });
  Teller& stays = MakeTeller("stays");
  Frames(2);
  EXPECT_EQ(Told(), (Lines{"gone created", "gone enabled", "stays created", "stays enabled", "gone first run", "stays first run",
                           "gone disabled", "gone ended"}));
  // Given a component, Destroy ends just that component; the object stays in the scene.
  Object::Destroy(stays);
  Frames();
  EXPECT_EQ(Told(), (Lines{"stays disabled", "stays ended"}));
  EXPECT_TRUE(Scenes::Active().Find("stays")->Components().empty());
}

TEST_F(Life, HooksMayCreateHideAndDestroyOthers) {
  Teller& victim = MakeTeller("victim");
  Teller& hidden = MakeTeller("hidden");
  MakeTeller("tyrant", nullptr, [&](Teller& t, const std::string& hook) {
    // Created during the first runs of this frame, the page still gets its own first run before
    // the frame hook below hides anything.
    if (hook == "first run") MakeTeller("page", &t.object());
    if (hook != "frame") return;
    hidden.object().SetActive(false);
    victim.object().Destroy();
    // Otherwise the second frame would use victim again after it has ended.
    t.also = nullptr;
  });
  told.clear();
  Frames(2);
  EXPECT_EQ(Told(), (Lines{"victim first run", "hidden first run", "tyrant first run", "page created", "page enabled", "page first run",
                           "hidden disabled", "victim disabled", "victim ended"}));
}

TEST_F(Life, ActivationInsideActivationRunsNothingTwice) {
  Object& room = Object::Create("room");
  room.SetActive(false);
  Teller& second = MakeTeller("second", &room);
  // The hook hides and shows room while the outer activation is still under way, yet both Tellers
  // may get created and enabled just once. second is destroyed here, so it misses its first run
  // but still gets disabled and ended.
  MakeTeller("first", &room, [&](Teller&, const std::string& hook) {
    if (hook != "created") return;
    room.SetActive(false);
    room.SetActive(true);
    second.object().Destroy();
  });
  room.SetActive(true);
  Frames();
  EXPECT_EQ(Told(), (Lines{"second created", "first created", "second enabled", "first enabled", "first first run", "second disabled",
                           "second ended"}));
}

TEST_F(Life, AnExceptionIsLoggedWithItsPlaceAndEverythingElseGoesOn) {
  Teller& bad = MakeTeller("bad", nullptr, [](Teller& t, const std::string& hook) {
    if (hook == "enabled" || hook == "frame") t.other->SetActive(true);
  });
  MakeTeller("good", &bad.object(), [&](Teller&, const std::string& hook) {
    if (hook == "frame") ++frames;  // the last hooks run when it is gone
  });
  Frames(3);
  EXPECT_EQ(frames, 3);
  // One problem from enabled and one from each of three frames, 1 + 3 = 4: bad.other is none and
  // throws on every use, and bad keeps getting its hooks.
  ASSERT_EQ(problems.size(), 4u);
  EXPECT_NE(problems[0].find("OnEnabled of Teller on /bad"), std::string::npos) << problems[0];
}

TEST_F(Life, MovingBelowAHiddenOrDestroyedParentHidesOrEndsAnObject) {
  Object& attic = Object::Create("attic");
  attic.SetActive(false);
  Teller& toy = MakeTeller("toy");
  toy.object().SetParent(&attic);
  EXPECT_EQ(Told(), (Lines{"toy created", "toy enabled", "toy disabled"}));
  toy.object().SetParent(nullptr);
  EXPECT_EQ(Told(), (Lines{"toy enabled"}));
  attic.Destroy();
  // attic is already destroyed but its frame has not come. Whatever moves in shares its end: toy
  // stops being alive at once, and its hooks follow with the next frame.
  toy.object().SetParent(&attic);
  EXPECT_FALSE(toy.IsAlive());
  Frames(2);
  EXPECT_EQ(Told(), (Lines{"toy disabled", "toy ended"}));
}

TEST_F(Life, ACloneHasTheCurrentValuesAndItsInnerReferencesPointIntoItself) {
  Object& outside = Object::Create("outside");
  Teller& original = MakeTeller("dog");
  Teller& tail = MakeTeller("tail", &original.object());
  original.word = "wuff";
  original.other = tail.object();
  tail.other = outside;
  tail.SetEnabled(false);
  told.clear();
  Object& copy = Object::Clone(original.object(), &original.object());  // even into itself
  // The component of tail was switched off before the cloning and the copy keeps that, so no "tail
  // enabled" appears.
  EXPECT_EQ(Told(), (Lines{"dog created", "tail created", "dog enabled"}));
  EXPECT_EQ(copy.Get<Teller>()->word, "wuff");
  // A reference into the copied tree is turned to the matching object of the copy, while one that
  // leads outside, like tail.other, is kept.
  EXPECT_EQ(copy.Get<Teller>()->other, copy.Find("tail"));
  EXPECT_EQ(copy.Find("tail")->Get<Teller>()->other, &outside);
  // Just tail: the copy sits below its own source and must not be picked up as one of the children
  // to copy.
  EXPECT_EQ(copy.ChildCount(), 1);
}

TEST_F(Life, ListsOfRunningComponentsFollowWhatIsShown) {
  // Not a Component, so EachRunning has to find components by an interface they also derive from.
  struct Talks {
    virtual ~Talks() = default;
  };
  struct Parrot : Component, Talks {};
  Parrot& shown = Object::Create("a").Add<Parrot>();
  Parrot& hidden = Object::Create("b").Add<Parrot>();
  const auto count = [] {
    int count = 0;
    EachRunning<Talks>([&](Talks&) { ++count; });
    return count;
  };
  EXPECT_EQ(count(), 2);
  hidden.object().SetActive(false);
  EXPECT_EQ(count(), 1);
  hidden.object().SetActive(true);  // before anything was tidied up
  EXPECT_EQ(count(), 2) << "listed twice or not at all";
  Frames();
  shown.object().Destroy();
  EXPECT_EQ(count(), 1);
  // The walk visits the one running Parrot and must leave out the one created meanwhile, or each
  // would create the next. Afterwards there are 1 + 1 = 2.
  EachRunning<Talks>([&](Talks&) { Object::Create("c").Add<Parrot>(); });  // no endless walk
  EXPECT_EQ(count(), 2);
}

}  // namespace
