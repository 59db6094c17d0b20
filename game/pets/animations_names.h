/*
 * Holds the animation names of one pet as a tree of sets, with AnimationsNames at the root.
 * Constructing a part enters it in its whole, and constructing a name enters it in its set, so the
 * member declarations are the table that everything else reads. Until the first UpdateNames, names
 * and lists are empty; one call on the root refills the sets below it. After that, callers read a
 * member for one certain animation, or use GetRandom and GetByIndex for interchangeable ones.
 * AddPatterns needs no pet and reads the same declarations.
 */
#pragma once
// The names of a pet's animations. A name tells the stage it belongs to (or none), two digits for the track it plays on, and what
// the pet does: "child00idle1", "02emotionLaugh". Each set builds the names that one activity needs for the pet's present stage
// and breed, and keeps a list of those that are interchangeable. All sets are filled again whenever the pet has grown.
//
// Tracks: 0 body, 1 face, 2 emotion, 3 dirty, 4 dirt level, 5 held ball, 6 age, 7 diaper and pacifier, 8 breed effect, 9 special.

#include <string>
#include <string_view>
#include <vector>

#include "game/core/words.h"

class PetBehaviour;

// As the base it is constructed before the members of a derived set, so names and parts can
// register through this while the derived object is still being built.
class AnimationType {
 public:
  // A part of a larger set. With a rig: only pets of that species have these animations.
  explicit AnimationType(AnimationType* whole = nullptr, std::string_view rig = {});
  // The lists hold raw pointers to members of this very object; those in a copy would still point
  // into the old one.
  AnimationType(const AnimationType&) = delete;
  void UpdateNames(const PetBehaviour& pet);

  // A random name, "" from an empty set. With a range: from its x to just below its y, cut to whole numbers and to the list.
  std::string GetRandom(Vec2 range = {0, 0}) const;
  std::string GetByIndex(int index) const;  // beyond the list: its last name
  int GetRandomIndex() const { return Random::Range(0, GetListCount()); }
  int GetListCount() const { return static_cast<int>(animations.size()); }
  // Rebuilt by each Fill, in the order the names are declared. What is filtered out leaves no gap,
  // so an index is not the number in the name: without idle2, index 1 is idle3.
  std::vector<std::string> animations;

  // All that pets of a rig are to have, with a * for their stage and a & for their breed.
  void AddPatterns(std::string_view rig, std::vector<std::string_view>& patterns) const;

 protected:
  // Decides two things: Fill puts only the listed kinds into animations, and AddPatterns gathers
  // only the kinds without IfThere. A kNamedIfThere name is filled in without asking the pet, so
  // having text does not mean that the pet can play it.
  enum Use {
    kNamed,         // played where the code names it
    kListed,        // one of the set's interchangeable ones
    kNamedIfThere,  // the same two, but some pets do without
    kListedIfThere
  };
  // The one row an animation has: everything else that is known of its name follows from here.
  struct Name : std::string {
    // The pattern is only viewed, not copied, so its text must outlive the name, as a literal
    // does.
    Name(AnimationType* set, std::string_view pattern, Use use = kNamed) : pattern(pattern), use(use) { set->names_.push_back(this); }
    std::string_view pattern;
    Use use;
  };
  // Refills this set and its parts, whatever their rig. With a null pet the lists stay unfiltered.
  void Fill(std::string_view stage, std::string_view breed, const PetBehaviour* pet);

 private:
  // Empty means every species. It limits AddPatterns only; Fill does not look at it. Being a view,
  // it needs a literal or other lasting text.
  std::string_view rig_;
  // Not owned: the parts are members of the derived set and live as long as it does.
  std::vector<AnimationType*> parts_;
  // In order of declaration, since members are initialised in that order; moving a listed name
  // shifts the indices of GetByIndex.
  std::vector<Name*> names_;
};

struct IdleAnimations : AnimationType {
  using AnimationType::AnimationType;
  // The list shrinks to the idles that the pet has. The order matters: ComesAlong greets with an
  // index from 1 on and so passes over whatever stands first.
  Name idle1{this, "*00idle1", kListedIfThere};
  Name idle2{this, "*00idle2", kListedIfThere};
  Name idle3{this, "*00idle3", kListedIfThere};
  Name idle4{this, "*00idle4", kListedIfThere};
  Name idle5{this, "*00idle5", kListedIfThere};
  Name idle6{this, "*00idle6", kListedIfThere};
  // Takes the breed as well: adult and HuskyDog give "adult00idleSpecialHuskyDog". It is not
  // listed, so a random idle is never this one.
  Name idleSpecial{this, "*00idleSpecial&"};
};

struct WalkAnimations : AnimationType {
  using AnimationType::AnimationType;
  Name walk1{this, "*00walk1", kListed};
  Name walk2{this, "*00walk2", kListed};
  Name walk3{this, "*00walk3", kListed};
};

// Each part has a rig, so AddPatterns does not ask a bunny for portals or a cat for any of this.
struct SpecialAnimations : AnimationType {
  using AnimationType::AnimationType;
  struct PortalAnimations : AnimationType {
    using AnimationType::AnimationType;
    // The stage is written out in place of a *, so even a child gets the adult name here; the
    // caller has to mind the stage.
    Name spawnBallPreparation{this, "adult00portalSpawnBallPreparation"};
    Name spawnTreatPreparation{this, "adult00portalSpawnTreatPreparation"};
    Name spawnStart{this, "adult00portalSpawnStart"};
    Name spawnOpen{this, "adult00portalSpawnOpen"};
    Name spawnTreat1{this, "adult00portalSpawnTreat1", kListed};
    Name spawnTreat2{this, "adult00portalSpawnTreat2", kListed};
    Name spawnTreat3{this, "adult00portalSpawnTreat3", kListed};
    Name spawnTreat4{this, "adult00portalSpawnTreat4", kListed};
    Name spawnTreat5{this, "adult00portalSpawnTreat5", kListed};
  };
  struct MultiplyAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name multiStart{this, "adult00multi"};
    Name multiTaunt1{this, "adult00multiTaunt1", kListed};
    Name multiTaunt2{this, "adult00multiTaunt2", kListed};
    Name multiTaunt3{this, "adult00multiTaunt3", kListed};
    Name multiTaunt4{this, "adult00multiTaunt4", kListed};
    Name multiTaunt5{this, "adult00multiTaunt5", kListed};
  };
  // The rig is the finest division AddPatterns knows: these are asked for from the dog rig as a
  // whole, not for one breed.
  struct HuskyAnimation : AnimationType {
    using AnimationType::AnimationType;
    Name snowballStart{this, "adult00snowballStart"};
    Name snowballRoll{this, "adult00snowballRoll"};
    Name snowballEnd{this, "adult00snowballEnd"};
    Name snowballUserInteraction{this, "adult00snowballUserInteraction"};
    // On track 9, so it can run over a snowball animation on track 0.
    Name switchEye{this, "09huskyRight"};
  };
  struct ChocEggAnimation : AnimationType {
    using AnimationType::AnimationType;
    Name chocEggEat{this, "adult00easterEat"};
    Name chocEggSniff{this, "adult00easterSniff"};
    Name specialIdleConfused{this, "adult00easterConfused"};
  };
  PortalAnimations portal{this, "dog"};
  MultiplyAnimations multiply{this, "bunny"};
  HuskyAnimation husky{this, "dog"};
  ChocEggAnimation chocEgg{this, "bunny"};
};

struct RunAnimations : AnimationType {
  using AnimationType::AnimationType;
  // Not listed, so GetRandom on this set gives ""; read the member itself.
  Name run{this, "*00run"};
};

struct CareActivityAnimations : AnimationType {
  using AnimationType::AnimationType;
  // These four are on track 1, while the drinking and eating below are on track 0, so one of each
  // can play at the same time.
  Name waterDepletion{this, "*01careActivityDrinkWaterDepletion"};
  Name waterFilling{this, "*01careActivityDrinkWaterFilling"};
  Name foodDepletion{this, "*01careActivityEatFoodDepletion"};
  Name foodFilling{this, "*01careActivityEatFoodFilling"};
  Name drinkFirst{this, "*00careActivityDrinkFirst"};
  Name drinkSecond{this, "*00careActivityDrinkSecond"};
  Name drinkThird{this, "*00careActivityDrinkThird"};
  Name eatFirst{this, "*00careActivityEatFirst"};
  Name eatSecond{this, "*00careActivityEatSecond"};
  Name eatThird{this, "*00careActivityEatThird"};
  Name shower1{this, "*00careActivityShower1"};
  Name shower2{this, "*00careActivityShower2"};
  Name shower3{this, "*00careActivityShower3"};
  Name shower4{this, "*00careActivityShower4"};
  Name shower5{this, "*00careActivityShower5"};
  Name shower6{this, "*00careActivityShower6"};
  Name shower7{this, "*00careActivityShower7"};
  Name showerIdle{this, "*00careActivityShowerIdle"};
  Name wc1{this, "*00careActivityWc1"};
  Name wc2{this, "*00careActivityWc2"};
  Name wc3Smell{this, "*00careActivityWc3smell"};
  Name userInteraction{this, "*00userInteraction"};
};

struct TalkingAnimations : AnimationType {
  using AnimationType::AnimationType;
  Name talkingHead1{this, "*01talkingHead1", kListed};
  Name talkingHead2{this, "*01talkingHead2", kListed};
  Name talkingHead3{this, "*01talkingHead3", kListed};
  Name talkingHead4{this, "*01talkingHead4", kListed};
  Name talkingBody{this, "*00talkingBody", kNamedIfThere};  // for pets that would sit down meanwhile
};

struct DogToysAnimations : AnimationType {
  using AnimationType::AnimationType;
  struct PianoToyAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name toyPiano1{this, "*00toyPiano1", kListed};
    Name toyPiano2{this, "*00toyPiano2", kListed};
    Name toyPiano3{this, "*00toyPiano3", kListed};
    Name toyPiano4{this, "*00toyPiano4", kListed};
  };
  struct WaterToyAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name toyWaterToy1{this, "*00toyWaterToy1", kListed};
    Name toyWaterToy2{this, "*00toyWaterToy2", kListed};
    Name toyWaterToy3{this, "*00toyWaterToy3", kListed};
    Name toyWaterToy4{this, "*00toyWaterToy4", kListed};
  };
  struct SwingTireAnimations : AnimationType {
    using AnimationType::AnimationType;
    // The plain name and the numbered ones are alternatives: the list keeps those the pet has, and
    // AddPatterns asks for none of them.
    Name toySwingTire{this, "*00toySwingTire", kListedIfThere};
    Name toySwingTire1{this, "*00toySwingTire1", kListedIfThere};
    Name toySwingTire2{this, "*00toySwingTire2", kListedIfThere};
  };
  struct LavaLampAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name toyLavaLamp1{this, "*00toyLavaLamp1", kListed};
    Name toyLavaLamp2{this, "*00toyLavaLamp2", kListed};
  };
  PianoToyAnimations piano{this};
  WaterToyAnimations waterToy{this};
  SwingTireAnimations swingTire{this};
  LavaLampAnimations lavaLamp{this};
  Name toySwingSausage{this, "*00toySwingSausage"};
  // Stays an adult name for a child too, while toySwingSausage becomes "child00toySwingSausage".
  Name toySwingSausageSmall{this, "adult00toySwingSausageSmall"};
  Name toySwingSausageExtra{this, "*00toySwingSausageExtra"};
  Name toySwingSausageSmallExtra{this, "adult00toySwingSausageSmallExtra"};
};

struct CatToysAnimations : AnimationType {
  using AnimationType::AnimationType;
  struct BoxAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name inside1{this, "*00toyBoxInside1", kListedIfThere};
    Name inside2{this, "*00toyBoxInside2", kListedIfThere};
    Name inside3{this, "*00toyBoxInside3", kListedIfThere};
    Name inside4{this, "*00toyBoxInside4", kListedIfThere};
    Name jumpIn{this, "*00toyBoxJumpIn"};
    Name jumpOut{this, "*00toyBoxJumpOut"};
  };
  struct ScratcherAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name jump1{this, "*00toyScratcherJump1"};
    Name jump1Down{this, "*00toyScratcherJump1down"};
    Name jump2{this, "*00toyScratcherJump2"};
    Name jump2Down{this, "*00toyScratcherJump2down"};
    // Filled in even for a pet that lacks it, and not asked for by AddPatterns, so find out
    // whether the pet has it before playing it.
    Name jump3{this, "*00toyScratcherJump3", kNamedIfThere};
    Name jump3Down{this, "*00toyScratcherJump3down", kNamedIfThere};
    Name rope{this, "*00toyScratcherRope"};
    Name scratch{this, "*00toyScratcherScratch"};
  };
  struct MassagerAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name massager1{this, "*00toyMassager1", kListed};
    Name massager2{this, "*00toyMassager2", kListed};
  };
  struct BubbleMachineAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name bubbleDirection1{this, "*00toyBubbleDirection1", kListed};
    Name bubbleDirection2{this, "*00toyBubbleDirection2", kListed};
    Name bubbleDirection3{this, "*00toyBubbleDirection3", kListed};
    Name bubbleIdle{this, "*00toyBubbleMachineIdle"};
  };
  BoxAnimations box{this};
  ScratcherAnimations scratcher{this};
  MassagerAnimations massager{this};
  BubbleMachineAnimations bubbleMachine{this};
};

struct BunnyToysAnimations : AnimationType {
  using AnimationType::AnimationType;
  struct ObstacleCourse : AnimationType {
    using AnimationType::AnimationType;
    Name course1{this, "*00toyCourse1", kListed};
  };
  struct GrassBag : AnimationType {
    using AnimationType::AnimationType;
    Name jumpIn1{this, "*00toyGrassBagJumpIn1"};
    Name jumpIn2{this, "*00toyGrassBagJumpIn2"};
    Name jumpOut1{this, "*00toyGrassBagJumpOut1"};
    Name jumpOut2{this, "*00toyGrassBagJumpOut2"};
    // Index 0 of the list although four names stand before it: unlisted names take no index.
    Name inside1{this, "*00toyGrassBag1", kListed};
    Name inside2{this, "*00toyGrassBag2", kListed};
  };
  struct Trampoline : AnimationType {
    using AnimationType::AnimationType;
    Name jumpIn1{this, "*00toyTrampolineJumpIn1"};
    Name jumpIn2{this, "*00toyTrampolineJumpIn2"};
    Name jumpOut1{this, "*00toyTrampolineJumpOut1"};
    Name jumpOut2{this, "*00toyTrampolineJumpOut2"};
    Name jumping1{this, "*00toyTrampoline1", kListed};
    Name jumping2{this, "*00toyTrampoline2", kListed};
    Name jumping3{this, "*00toyTrampoline3", kListed};
    Name jumping4{this, "*00toyTrampoline4", kListed};
  };
  // Adults have four to play and children two, hence two sets: with the stage written out, a
  // shared list would mix both. Both sets are filled for each pet, so the caller must choose by
  // stage.
  struct XylophoneAdult : AnimationType {
    using AnimationType::AnimationType;
    Name start{this, "adult00toyXylophoneStart"};
    Name end{this, "adult00toyXylophoneEnd"};
    Name play1{this, "adult00toyXylophone1", kListed};
    Name play2{this, "adult00toyXylophone2", kListed};
    Name play3{this, "adult00toyXylophone3", kListed};
    Name play4{this, "adult00toyXylophone4", kListed};
  };
  struct XylophoneChild : AnimationType {
    using AnimationType::AnimationType;
    Name play1{this, "child00toyXylophone1", kListed};
    Name play2{this, "child00toyXylophone2", kListed};
  };
  ObstacleCourse obstacleCourse{this};
  GrassBag grassBag{this};
  Trampoline trampoline{this};
  XylophoneAdult xylophoneAdult{this};
  XylophoneChild xylophoneChild{this};
};

struct ToysAnimations : AnimationType {
  using AnimationType::AnimationType;
  struct BallAnimations : AnimationType {
    using AnimationType::AnimationType;
    Name toyBall1{this, "*00toyBall1", kListed};
    Name toyBall2{this, "*00toyBall2", kListed};
  };
  struct BallsMachine : AnimationType {
    using AnimationType::AnimationType;
    Name toy{this, "*05toy"};
    Name toy0{this, "adult00toy0"};
    Name toy1{this, "*00toy1"};
    Name toy2{this, "*00toy2"};
    Name toy3{this, "*00toy3"};
    Name toyKick0{this, "*00toyKick0"};
    Name toyKick1{this, "*00toyKick1"};
  };
  // The rig given here closes the whole branch to other species, so the toys inside need none.
  // ball and ballsMachine have no rig and are asked for from all three.
  DogToysAnimations dogs{this, "dog"};
  CatToysAnimations cats{this, "cat"};
  BunnyToysAnimations bunnies{this, "bunny"};
  BallAnimations ball{this};
  BallsMachine ballsMachine{this};
};

struct SleepAnimations : AnimationType {
  using AnimationType::AnimationType;
  // There is no child form in this set: filled for a child, the names are still the adult ones.
  Name sleep1{this, "adult00sleep1", kListed};
  Name sleep2{this, "adult00sleep2", kListed};
  Name sleep3{this, "adult00sleep3", kListed};
  Name sleep4{this, "adult00sleep4", kListed};
  Name sleepPrepare{this, "adult00sleepPrepare"};
  Name jump{this, "adult00sleepJump"};
  Name jumpStart{this, "adult00sleepJumpStart"};
  Name jumpEnd{this, "adult00sleepJumpEnd"};
};

struct WakeUpAnimations : AnimationType {
  using AnimationType::AnimationType;
  Name wakeUp1{this, "adult00sleepWakeUp1", kListed};
  Name wakeUp2{this, "adult00sleepWakeUp2", kListed};
};

struct HappyEmotionAnimations : AnimationType {
  using AnimationType::AnimationType;
  Name confidentEmotion{this, "02emotionConfident", kListed};
  Name goofyEmotion{this, "02emotionGoofy", kListed};
  Name laughEmotion{this, "02emotionLaugh", kListed};
  Name mischievousEmotion{this, "02emotionMischievous", kListed};
  Name oopsEmotion{this, "02emotionOops", kListed};
  Name surprisedEmotion{this, "02emotionSurprised", kListed};
  Name thinkingEmotion{this, "02emotionThinking", kListed};
  Name toyEmotion{this, "*01toyEmotion"};
};

struct SadEmotionAnimations : AnimationType {
  using AnimationType::AnimationType;
  Name unhappyEmotion{this, "*01unhappyEmotion"};
  // First in the list although second in the set, so GetByIndex(0) gives this one.
  Name angryEmotion{this, "02emotionAngry", kListed};
  Name boredEmotion{this, "02emotionBored", kListed};
  Name sadEmotion{this, "02emotionSad", kListed};
  Name sleepyEyes{this, "*01sleepyEyes"};
  Name sleepyYawning{this, "*01sleepyYawning"};
  Name refuseAction{this, "*00refuseAction"};
  Name sleepyCondition{this, "*00sleepyCondition"};
  Name unhappyCondition{this, "*00unhappyCondition"};
};

struct DirtAnimations : AnimationType {
  using AnimationType::AnimationType;
  // Has a track apart from the levels below, so it can show together with one of them. Those share
  // track 4, where a new level takes the place of the last.
  Name dirty{this, "03dirty"};
  Name dirt0{this, "04dirt0"};
  Name dirt1{this, "04dirt1"};
  Name dirt2{this, "04dirt2"};
  Name dirt3{this, "04dirt3"};
};

struct DressUpAnimations : AnimationType {
  using AnimationType::AnimationType;
  // The same text as an adult's idle.idle1, but kNamed, so AddPatterns asks for it, which it does
  // not for idle1.
  Name idle{this, "adult00idle1"};
  Name jump{this, "adult00dressupJump"};
  Name jumpEnd{this, "adult00dressupJumpEnd"};
  Name happy1{this, "dressupHappy1", kListed};
  Name happy2{this, "dressupHappy2", kListed};
  Name happy3{this, "dressupHappy3", kListed};
  Name happy4{this, "dressupHappy4", kListed};
  // Works because no pattern here has a * or &: with empty stage and breed, "*00jump" would come
  // out as "00jump".
  void UpdateNamesWithoutPet() { Fill({}, {}, nullptr); }  // the wardrobe dresses companions too
};

struct CloseUpAnimations : AnimationType {
  using AnimationType::AnimationType;
  Name down{this, "adult00closeUpDown"};
  Name idle1{this, "adult00closeUpIdle1", kListed};
  Name idle2{this, "adult00closeUpIdle2", kListed};
  Name idleInteraction{this, "adult00closeUpIdleInteraction"};
  Name idleReaction{this, "adult00closeUpIdleReaction"};
  Name stand{this, "adult00closeUpStand"};
};

struct UnskippableAnimations : AnimationType {
  using AnimationType::AnimationType;
  // The same pattern as idle.idleSpecial, but listed, so GetRandom and GetByIndex give it here.
  // PlayedByPets removes the double wish.
  Name idleSpecial{this, "*00idleSpecial&", kListed};
};

// Every set of one pet.
struct AnimationsNames : AnimationType {
  // The {this} ties a set to the root. Without it a set would still compile, but UpdateNames and
  // AddPatterns on the root would pass it by and its names would stay empty.
  IdleAnimations idle{this};
  WalkAnimations walk{this};
  SpecialAnimations special{this};
  RunAnimations run{this};
  CareActivityAnimations care{this};
  TalkingAnimations talk{this};
  ToysAnimations toys{this};
  SleepAnimations sleep{this};
  WakeUpAnimations wakeUp{this};
  HappyEmotionAnimations happyEmotions{this};
  SadEmotionAnimations sadEmotions{this};
  DirtAnimations dirt{this};
  DressUpAnimations dressUp{this};
  CloseUpAnimations closeUp{this};
  UnskippableAnimations unskippable{this};
};
