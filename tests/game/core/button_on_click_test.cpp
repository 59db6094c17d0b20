/*
 * Follows a button's scale through a press, a release and being made inert halfway, with game time
 * stopped throughout.
 */
#include "game/core/panels/button_on_click.h"

#include "support/interface.h"

using PressedButton = engine::InterfaceTest;

TEST_F(PressedButton, ShrinksUnderTheFingerKeepsItsTouchAreaAndSpringsBack) {
  Object& object = Element("button", {500, 500}, {200, 100});
  object.SetActive(false);
  auto& button = object.Add<Button>();
  object.Add<ButtonOnClick>();
  object.SetActive(true);
  int clicks = 0;
  button.onClick.Add(button, [&] { ++clicks; });
  Time::SetScale(0);  // a paused game has buttons too
  Frames();

  // The button reaches from 400 to 600. Shrunk to 0.8 it ends at 580, so 595 lies outside the
  // picture but within the touch area at rest.
  Press({595, 500});
  Frames(30);
  EXPECT_NEAR(object.LocalScale().x, 0.8f, 1e-4f);
  Lift({595, 500});
  EXPECT_EQ(clicks, 1) << "the finger is still on what was the button at rest";
  Frames(30);
  EXPECT_NEAR(object.LocalScale().x, 1, 1e-4f);

  Press({500, 500});
  button.interactable = false;
  Frames(30);
  Lift({500, 500});
  Frames(30);
  EXPECT_NEAR(object.LocalScale().x, 1, 1e-4f) << "made inert while pressed it stays small";
  Press({500, 500});
  Frames(30);
  EXPECT_NEAR(object.LocalScale().x, 1, 1e-4f) << "an inert button does not answer";
  Lift({500, 500});
  EXPECT_EQ(clicks, 1);
}
