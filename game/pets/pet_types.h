#pragma once
// PetTypes: the words that everything about pets is told in. PetBehaviour takes them over, so they are used as
// PetBehaviour::State and so on. Names and values are saved and name skins, animations, records and stats: they stay as they are.

#include "game/core/words.h"

struct PetTypes {
  // What a pet does now, the kind of an activity, and the kind of a need, all in one.
  NAMED_ENUM_IN_CLASS(State, Dragged = 0, Idling, Walking, Drinking, Eating, Wc, Bathing, Sleeping, Arcade, InteractingWithPets, Hatching,
                      Closeup, Piano, InteractingWithBall, Box, Scratcher, Massager, BallsMachine, DressUp, PlayingWithMiniBall,
                      DropMiniBall, SwingSausage, SwingTire, WaterToy, BubbleMachine, AskingBubbleMachine, LavaLamp, AnimatingMovement,
                      ObstacleCourse, GrassBag, Trampoline, Xylophone, Teleport, InvisibilityTransition, AfterActionAdjustingPos, Portal,
                      None, SnappingToAction, Roaming, Zoomies, WalkingToAction, Multiplied, TreeSlide, Seesaw, FerrisWheel, Disabled,
                      Confetti, ChocEggSniffingOut, ChocEggEating, Dancing)
  NAMED_ENUM_IN_CLASS(Breed, retriever = 0, dalmatian, bernese, pomeranian, orangeCat, calicoCat, blackCat, whiteCat, cockapoo, siameseCat,
                      greyBunny, blackBunny, whiteBunny, pinkBunny, purpleBunny, rainbowCorgi, galaxyCat, glitterBunny, portoDog, moodiCat,
                      multiBunny, huskyDog, easterBunny)
  NAMED_ENUM_IN_CLASS(Species, dog = 0, cat = 1, bunny = 2)
  NAMED_ENUM_IN_CLASS(Stage, Baby = 0, Child = 1, Adult = 2)    // Baby: the egg in its cradle
  NAMED_ENUM_IN_CLASS(Rotation, Left = 0, Right = 1, None = 2)  // None: no change
  NAMED_ENUM_IN_CLASS(Feeling, Happy = 0, Sad = 1)

  // The states in which a pet can be sent somewhere; in every other it is busy.
  static constexpr bool IsFree(State state) {
    return state == State::Idling || state == State::Roaming || state == State::Zoomies || state == State::Walking ||
           state == State::AskingBubbleMachine || state == State::InvisibilityTransition;
  }
  static constexpr bool IsTutorialBreed(Breed b) { return b == Breed::retriever || b == Breed::orangeCat || b == Breed::greyBunny; }
  static constexpr bool IsSparkleBreed(Breed b) { return b == Breed::galaxyCat || b == Breed::portoDog || b == Breed::huskyDog; }

  static std::string RecordKey(const std::string& breed) { return breed + "_Data"; }
};
