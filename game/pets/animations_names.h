#pragma once
// The names of a pet's animations. A name tells the stage it belongs to (or none), two digits for the track it plays on, and what
// the pet does: "child00idle1", "02emotionLaugh". Each set builds the names that one activity needs for the pet's present stage
// and breed, and keeps a list of those that are interchangeable. All sets are filled again whenever the pet has grown.
//
// Tracks: 0 body, 1 face, 2 emotion, 3 dirty, 4 dirt level, 5 held ball, 6 age, 7 diaper and pacifier, 8 breed effect, 9 special.

#include <string>
#include <vector>

#include "game/core/words.h"

class PetBehaviour;

class AnimationType {
 public:
  virtual ~AnimationType() = default;
  virtual void UpdateNames(PetBehaviour& pet) = 0;

  // A random name, "" from an empty set. With a range: from its x to just below its y, cut to whole numbers and to the list.
  std::string GetRandom(Vec2 range = {0, 0}) const;
  std::string GetByIndex(int index) const;  // beyond the list: its last name
  int GetRandomIndex() const { return Random::Range(0, GetListCount()); }
  int GetListCount() const { return static_cast<int>(animations.size()); }
  std::vector<std::string> animations;

 protected:
  void AddToList(std::vector<std::string> names) { animations = std::move(names); }
  void AddToListFiltered(PetBehaviour& pet, std::vector<std::string> names);  // only those that the pet's skeleton has
};

struct IdleAnimations : AnimationType {
  std::string idle1, idle2, idle3, idle4, idle5, idle6, idleSpecial;
  void UpdateNames(PetBehaviour& pet) override;
};

struct WalkAnimations : AnimationType {
  std::string walk1, walk2, walk3;
  void UpdateNames(PetBehaviour& pet) override;
};

struct SpecialAnimations : AnimationType {
  struct PortalAnimations : AnimationType {
    std::string spawnBallPreparation, spawnTreatPreparation, spawnStart, spawnOpen, spawnTreat1, spawnTreat2, spawnTreat3, spawnTreat4,
        spawnTreat5;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct MultiplyAnimations : AnimationType {
    std::string multiStart, multiTaunt1, multiTaunt2, multiTaunt3, multiTaunt4, multiTaunt5;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct HuskyAnimation : AnimationType {
    std::string snowballStart, snowballRoll, snowballEnd, snowballUserInteraction, switchEye;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct ChocEggAnimation : AnimationType {
    std::string chocEggEat, chocEggSniff, specialIdleConfused;
    void UpdateNames(PetBehaviour& pet) override;
  };
  PortalAnimations portal;
  MultiplyAnimations multiply;
  HuskyAnimation husky;
  ChocEggAnimation chocEgg;
  void UpdateNames(PetBehaviour& pet) override;
};

struct RunAnimations : AnimationType {
  std::string run;
  void UpdateNames(PetBehaviour& pet) override;
};

struct CareActivityAnimations : AnimationType {
  std::string waterDepletion, waterFilling, foodDepletion, foodFilling, drinkFirst, drinkSecond, drinkThird, eatFirst, eatSecond, eatThird,
      shower1, shower2, shower3, shower4, shower5, shower6, shower7, showerIdle, wc1, wc2, wc3Smell, userInteraction;
  void UpdateNames(PetBehaviour& pet) override;
};

struct TalkingAnimations : AnimationType {
  std::string talkingHead1, talkingHead2, talkingHead3, talkingHead4;
  void UpdateNames(PetBehaviour& pet) override;
};

struct DogToysAnimations : AnimationType {
  struct PianoToyAnimations : AnimationType {
    std::string toyPiano1, toyPiano2, toyPiano3, toyPiano4;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct WaterToyAnimations : AnimationType {
    std::string toyWaterToy1, toyWaterToy2, toyWaterToy3, toyWaterToy4;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct SwingTireAnimations : AnimationType {
    std::string toySwingTire, toySwingTire1, toySwingTire2;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct LavaLampAnimations : AnimationType {
    std::string toyLavaLamp1, toyLavaLamp2;
    void UpdateNames(PetBehaviour& pet) override;
  };
  PianoToyAnimations piano;
  WaterToyAnimations waterToy;
  SwingTireAnimations swingTire;
  LavaLampAnimations lavaLamp;
  std::string toySwingSausage, toySwingSausageSmall, toySwingSausageExtra, toySwingSausageSmallExtra;
  void UpdateNames(PetBehaviour& pet) override;
};

struct CatToysAnimations : AnimationType {
  struct BoxAnimations : AnimationType {
    std::string inside1, inside2, inside3, inside4, jumpIn, jumpOut;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct ScratcherAnimations : AnimationType {
    std::string jump1, jump1Down, jump2, jump2Down, jump3, jump3Down, rope, scratch;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct MassagerAnimations : AnimationType {
    std::string massager1, massager2;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct BubbleMachineAnimations : AnimationType {
    std::string bubbleDirection1, bubbleDirection2, bubbleDirection3, bubbleIdle;
    void UpdateNames(PetBehaviour& pet) override;
  };
  BoxAnimations box;
  ScratcherAnimations scratcher;
  MassagerAnimations massager;
  BubbleMachineAnimations bubbleMachine;
  void UpdateNames(PetBehaviour& pet) override;
};

struct BunnyToysAnimations : AnimationType {
  struct ObstacleCourse : AnimationType {
    std::string course1;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct GrassBag : AnimationType {
    std::string jumpIn1, jumpIn2, jumpOut1, jumpOut2, inside1, inside2;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct Trampoline : AnimationType {
    std::string jumpIn1, jumpIn2, jumpOut1, jumpOut2, jumping1, jumping2, jumping3, jumping4;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct XylophoneAdult : AnimationType {
    std::string start, end, play1, play2, play3, play4;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct XylophoneChild : AnimationType {
    std::string play1, play2;
    void UpdateNames(PetBehaviour& pet) override;
  };
  ObstacleCourse obstacleCourse;
  GrassBag grassBag;
  Trampoline trampoline;
  XylophoneAdult xylophoneAdult;
  XylophoneChild xylophoneChild;
  void UpdateNames(PetBehaviour& pet) override;
};

struct ToysAnimations : AnimationType {
  struct BallAnimations : AnimationType {
    std::string toyBall1, toyBall2;
    void UpdateNames(PetBehaviour& pet) override;
  };
  struct BallsMachine : AnimationType {
    std::string toy, toy0, toy1, toy2, toy3, toyKick0, toyKick1;
    void UpdateNames(PetBehaviour& pet) override;
  };
  DogToysAnimations dogs;
  CatToysAnimations cats;
  BunnyToysAnimations bunnies;
  BallAnimations ball;
  BallsMachine ballsMachine;
  void UpdateNames(PetBehaviour& pet) override;
};

struct SleepAnimations : AnimationType {
  std::string sleep1, sleep2, sleep3, sleep4, sleepPrepare, jump, jumpStart, jumpEnd;
  void UpdateNames(PetBehaviour& pet) override;
};

struct WakeUpAnimations : AnimationType {
  std::string wakeUp1, wakeUp2;
  void UpdateNames(PetBehaviour& pet) override;
};

struct HappyEmotionAnimations : AnimationType {
  std::string confidentEmotion, goofyEmotion, laughEmotion, mischievousEmotion, oopsEmotion, surprisedEmotion, thinkingEmotion, toyEmotion;
  void UpdateNames(PetBehaviour& pet) override;
};

struct SadEmotionAnimations : AnimationType {
  std::string unhappyEmotion, angryEmotion, boredEmotion, sadEmotion, sleepyEyes, sleepyYawning, refuseAction, sleepyCondition,
      unhappyCondition;
  void UpdateNames(PetBehaviour& pet) override;
};

struct DirtAnimations : AnimationType {
  std::string dirty, dirt0, dirt1, dirt2, dirt3;
  void UpdateNames(PetBehaviour& pet) override;
};

struct DressUpAnimations : AnimationType {
  std::string idle, jump, jumpEnd, happy1, happy2, happy3, happy4;
  void UpdateNames(PetBehaviour&) override { UpdateNamesWithoutPet(); }
  void UpdateNamesWithoutPet();  // the wardrobe dresses companions too
};

struct CloseUpAnimations : AnimationType {
  std::string down, idle1, idle2, idleInteraction, idleReaction, stand;
  void UpdateNames(PetBehaviour& pet) override;
};

struct UnskippableAnimations : AnimationType {
  std::string idleSpecial;
  void UpdateNames(PetBehaviour& pet) override;
};

// Every set of one pet.
struct AnimationsNames {
  IdleAnimations idle;
  WalkAnimations walk;
  SpecialAnimations special;
  RunAnimations run;
  CareActivityAnimations care;
  TalkingAnimations talk;
  ToysAnimations toys;
  SleepAnimations sleep;
  WakeUpAnimations wakeUp;
  HappyEmotionAnimations happyEmotions;
  SadEmotionAnimations sadEmotions;
  DirtAnimations dirt;
  DressUpAnimations dressUp;
  CloseUpAnimations closeUp;
  UnskippableAnimations unskippable;
  void UpdateNames(PetBehaviour& pet);
};
