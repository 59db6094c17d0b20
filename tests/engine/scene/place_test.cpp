/*
 * Checks positions, angles, scales and sibling order of objects in a tree. World values are
 * computed through the parents, so a change of parent or a move of a parent has to show in the
 * child's values. The cases include mirrored parents and parents scaled to zero, where turning a
 * world place into a local one is hardest.
 */
#include "support/world.h"

using namespace engine;

namespace {

class Place : public World {
 protected:
  Place() { Start(); }
  static void ExpectNear(Vec3 a, Vec3 b) {
    // Compares by distance, since values that went through several rotations and back carry
    // rounding errors.
    EXPECT_NEAR(glm::distance(a, b), 0, 1e-4)
        << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
  }
};

TEST_F(Place, ChangingHandsKeepsTheWorldPlaceAlsoThroughTurnedAndMirroredParents) {
  Object& hand = Object::Create("hand");
  hand.SetPosition({3, 1, -2});
  // One negative factor mirrors the hand. All factors have the size 2, so toy can keep its world
  // shape with local factors of size 0.5 and no shear.
  hand.SetLocalScale({-2, 2, 2});
  hand.SetLocalEuler({0, 0, 30});
  Object& finger = Object::Create("finger", &hand);
  finger.SetLocalEuler({0, 0, 90});
  Object& toy = Object::Create("toy");
  toy.SetPosition({1, 2, 3});
  toy.SetEuler({0, 0, 45});
  const Vec3 corner = toy.ToWorld({1, 1, 1});
  toy.SetParent(&finger);
  ExpectNear(toy.Position(), {1, 2, 3});
  ExpectNear(toy.ToWorld({1, 1, 1}), corner);
  toy.SetParent(nullptr);
  ExpectNear(toy.LocalScale(), {1, 1, 1});
  ExpectNear(toy.LocalEuler(), {0, 0, 45});
  // With false the local values stay as they are and the world place changes instead.
  toy.SetParent(&finger, false);
  ExpectNear(toy.LocalPosition(), {1, 2, 3});
}

TEST_F(Place, SettingAWorldPlaceInsideSomethingScaledToNothingStaysFinite) {
  Object& popup = Object::Create("popup");
  popup.SetLocalScale({0, 0, 0});
  Object& button = Object::Create("button", &popup);
  // No local position could give this world place under a scale of 0, and dividing by it would
  // give infinity or NaN. The local position ends up as 0, which shows once the scale is back at
  // 1.
  button.SetPosition({4, 5, 6});
  popup.SetLocalScale({1, 1, 1});
  ExpectNear(button.Position(), {0, 0, 0});
}

TEST_F(Place, TheVersionOfAPlaceChangesWithEveryParentsMoveAndNotWithout) {
  Object& parent = Object::Create("parent");
  Object& child = Object::Create("child", &parent);
  const unsigned first = child.PlaceVersion();
  // Writing the value that is already there must not count as a move, or whoever compares versions
  // would do needless work.
  parent.SetLocalPosition(parent.LocalPosition());
  EXPECT_EQ(child.PlaceVersion(), first);
  parent.SetPosition({1, 0, 0});
  const unsigned second = child.PlaceVersion();
  EXPECT_NE(second, first);
  parent.SetPosition({2, 0, 0});
  EXPECT_NE(child.PlaceVersion(), second);
  ExpectNear(child.Position(), {2, 0, 0});
}

TEST_F(Place, SiblingsKeepTheOrderTheyAreGiven) {
  Object& row = Object::Create("row");
  for (const char* name : {"a", "b", "c", "d"}) Object::Create(name, &row);
  const auto order = [&] {
    std::string names;
    for (const auto& child : row.Children()) names += child->Name();
    return names;
  };
  row.Find("c")->MoveToFirst();
  EXPECT_EQ(order(), "cabd");
  // The index counts without the moved child: c leaves "abd", and place 2 there gives "abcd".
  row.Find("c")->SetSiblingIndex(2);
  EXPECT_EQ(order(), "abcd");
  row.Find("a")->MoveToLast();
  EXPECT_EQ(order(), "bcda");
  row.Find("b")->Destroy();
  EXPECT_EQ(order(), "cda") << "what is destroyed is no longer among the children";
}

}  // namespace
