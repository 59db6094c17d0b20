#include "game/pets/animations_names.h"

#include "engine/skeleton/rig_check.h"
#include "game/pets/pet_behaviour.h"

namespace {

std::string StageWord(const PetBehaviour& pet) { return engine::ToLower(EnumName(pet.stage)); }
std::string BreedWord(const PetBehaviour& pet) { return engine::ToUpperFirst(EnumName(pet.breed)); }

// What every pet plays, whatever its species: a rig that lacks one of these is reported with the content. With a *: once for
// children and once for adults. Toys and special powers ask for theirs where they are played.
constexpr std::string_view kEveryPet =
    "*00idle1 *00idle2 *00idle3 *00idle4 *00idle5 *00idle6 *00walk1 *00walk2 *00walk3 *00run *00userInteraction "
    "*00careActivityEatFirst *00careActivityEatSecond *00careActivityEatThird "
    "*00careActivityDrinkFirst *00careActivityDrinkSecond *00careActivityDrinkThird "
    "*01careActivityEatFoodFilling *01careActivityEatFoodDepletion "
    "*01careActivityDrinkWaterFilling *01careActivityDrinkWaterDepletion "
    "*00careActivityShower1 *00careActivityShower2 *00careActivityShower3 *00careActivityShower4 *00careActivityShower5 "
    "*00careActivityShower6 *00careActivityShower7 *00careActivityShowerIdle "
    "*00careActivityWc1 *00careActivityWc2 *00careActivityWc3smell "
    "adult00sleep1 adult00sleep2 adult00sleep3 adult00sleep4 adult00sleepPrepare adult00sleepJumpStart adult00sleepJump "
    "adult00sleepJumpEnd adult00sleepWakeUp1 adult00sleepWakeUp2 "
    "*01talkingHead1 *01talkingHead2 *01talkingHead3 *01talkingHead4 *01toyEmotion *01unhappyEmotion *01sleepyEyes "
    "*01sleepyYawning *00refuseAction *00sleepyCondition *00unhappyCondition "
    "02emotionConfident 02emotionGoofy 02emotionLaugh 02emotionMischievous 02emotionOops 02emotionSurprised 02emotionThinking "
    "02emotionAngry 02emotionBored 02emotionSad 03dirty 04dirt0 04dirt1 04dirt2 04dirt3 05land 06age 07ageDiaperPacifier "
    "adult00dressupJump adult00dressupJumpEnd dressupHappy1 dressupHappy2 dressupHappy3 dressupHappy4 "
    "adult00closeUpDown adult00closeUpIdle1 adult00closeUpIdle2 adult00closeUpIdleInteraction adult00closeUpIdleReaction "
    "adult00closeUpStand child00hello adult00birthdayGrow adult00birthdayGrowHappy";

// Breeds that are neither cat nor bunny by name are dogs.
std::string RigOf(const std::string& breed) { return breed.ends_with("Cat") ? "cat" : breed.ends_with("Bunny") ? "bunny" : "dog"; }

engine::AnimationWishes PlayedByPets() {
  engine::AnimationWishes wishes;
  const auto ask = [&](const std::string& rig, const std::string& name) {
    if (!name.starts_with('*')) return wishes.push_back({rig, name});
    for (const char* stage : {"child", "adult"}) wishes.push_back({rig, stage + name.substr(1)});
  };
  for (const auto& [number, rig] : engine::EnumEntries<PetBehaviour::Species>())
    for (const std::string& name : engine::Split(kEveryPet, ' ')) ask(rig, name);
  for (const auto& [number, breed] : engine::EnumEntries<PetBehaviour::Breed>())
    ask(RigOf(breed), "*00idleSpecial" + engine::ToUpperFirst(breed));
  return wishes;
}
ASK_FOR_ANIMATIONS(PlayedByPets);

}  // namespace

std::string AnimationType::GetRandom(Vec2 range) const {
  if (animations.empty()) return "";
  const bool whole = glm::dot(range, range) < 1e-10f;
  return GetByIndex(whole ? GetRandomIndex() : Random::Range(static_cast<int>(range.x), static_cast<int>(range.y)));
}
std::string AnimationType::GetByIndex(int index) const {
  return animations.empty() ? "" : animations[static_cast<std::size_t>(Clamp(index, 0, GetListCount() - 1))];
}
void AnimationType::AddToListFiltered(PetBehaviour& pet, std::vector<std::string> names) {
  animations = pet.FilterAvailableAnimations(names);
}

void IdleAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  idle1 = stage + "00idle1";
  idle2 = stage + "00idle2";
  idle3 = stage + "00idle3";
  idle4 = stage + "00idle4";
  idle5 = stage + "00idle5";
  idle6 = stage + "00idle6";
  idleSpecial = stage + "00idleSpecial" + BreedWord(pet);
  AddToListFiltered(pet, {idle1, idle2, idle3, idle4, idle5, idle6});
}

void WalkAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  walk1 = stage + "00walk1";
  walk2 = stage + "00walk2";
  walk3 = stage + "00walk3";
  AddToList({walk1, walk2, walk3});
}

void SpecialAnimations::PortalAnimations::UpdateNames(PetBehaviour& pet) {
  spawnBallPreparation = "adult00portalSpawnBallPreparation";
  spawnTreatPreparation = "adult00portalSpawnTreatPreparation";
  spawnStart = "adult00portalSpawnStart";
  spawnOpen = "adult00portalSpawnOpen";
  spawnTreat1 = "adult00portalSpawnTreat1";
  spawnTreat2 = "adult00portalSpawnTreat2";
  spawnTreat3 = "adult00portalSpawnTreat3";
  spawnTreat4 = "adult00portalSpawnTreat4";
  spawnTreat5 = "adult00portalSpawnTreat5";
  AddToList({spawnTreat1, spawnTreat2, spawnTreat3, spawnTreat4, spawnTreat5});
}

void SpecialAnimations::MultiplyAnimations::UpdateNames(PetBehaviour& pet) {
  multiStart = "adult00multi";
  multiTaunt1 = "adult00multiTaunt1";
  multiTaunt2 = "adult00multiTaunt2";
  multiTaunt3 = "adult00multiTaunt3";
  multiTaunt4 = "adult00multiTaunt4";
  multiTaunt5 = "adult00multiTaunt5";
  AddToList({multiTaunt1, multiTaunt2, multiTaunt3, multiTaunt4, multiTaunt5});
}

void SpecialAnimations::HuskyAnimation::UpdateNames(PetBehaviour& pet) {
  snowballStart = "adult00snowballStart";
  snowballRoll = "adult00snowballRoll";
  snowballEnd = "adult00snowballEnd";
  snowballUserInteraction = "adult00snowballUserInteraction";
  switchEye = "09huskyRight";
}

void SpecialAnimations::ChocEggAnimation::UpdateNames(PetBehaviour& pet) {
  chocEggEat = "adult00easterEat";
  chocEggSniff = "adult00easterSniff";
  specialIdleConfused = "adult00easterConfused";
}

void RunAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  run = stage + "00run";
}

void CareActivityAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  waterDepletion = stage + "01careActivityDrinkWaterDepletion";
  waterFilling = stage + "01careActivityDrinkWaterFilling";
  foodDepletion = stage + "01careActivityEatFoodDepletion";
  foodFilling = stage + "01careActivityEatFoodFilling";
  drinkFirst = stage + "00careActivityDrinkFirst";
  drinkSecond = stage + "00careActivityDrinkSecond";
  drinkThird = stage + "00careActivityDrinkThird";
  eatFirst = stage + "00careActivityEatFirst";
  eatSecond = stage + "00careActivityEatSecond";
  eatThird = stage + "00careActivityEatThird";
  shower1 = stage + "00careActivityShower1";
  shower2 = stage + "00careActivityShower2";
  shower3 = stage + "00careActivityShower3";
  shower4 = stage + "00careActivityShower4";
  shower5 = stage + "00careActivityShower5";
  shower6 = stage + "00careActivityShower6";
  shower7 = stage + "00careActivityShower7";
  showerIdle = stage + "00careActivityShowerIdle";
  wc1 = stage + "00careActivityWc1";
  wc2 = stage + "00careActivityWc2";
  wc3Smell = stage + "00careActivityWc3smell";
  userInteraction = stage + "00userInteraction";
}

void TalkingAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  talkingHead1 = stage + "01talkingHead1";
  talkingHead2 = stage + "01talkingHead2";
  talkingHead3 = stage + "01talkingHead3";
  talkingHead4 = stage + "01talkingHead4";
  AddToList({talkingHead1, talkingHead2, talkingHead3, talkingHead4});
}

void DogToysAnimations::PianoToyAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  toyPiano1 = stage + "00toyPiano1";
  toyPiano2 = stage + "00toyPiano2";
  toyPiano3 = stage + "00toyPiano3";
  toyPiano4 = stage + "00toyPiano4";
  AddToList({toyPiano1, toyPiano2, toyPiano3, toyPiano4});
}

void DogToysAnimations::WaterToyAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  toyWaterToy1 = stage + "00toyWaterToy1";
  toyWaterToy2 = stage + "00toyWaterToy2";
  toyWaterToy3 = stage + "00toyWaterToy3";
  toyWaterToy4 = stage + "00toyWaterToy4";
  AddToList({toyWaterToy1, toyWaterToy2, toyWaterToy3, toyWaterToy4});
}

void DogToysAnimations::SwingTireAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  toySwingTire = stage + "00toySwingTire";
  toySwingTire1 = stage + "00toySwingTire1";
  toySwingTire2 = stage + "00toySwingTire2";
  AddToListFiltered(pet, {toySwingTire, toySwingTire1, toySwingTire2});
}

void DogToysAnimations::LavaLampAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  toyLavaLamp1 = stage + "00toyLavaLamp1";
  toyLavaLamp2 = stage + "00toyLavaLamp2";
  AddToList({toyLavaLamp1, toyLavaLamp2});
}

void CatToysAnimations::BoxAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  inside1 = stage + "00toyBoxInside1";
  inside2 = stage + "00toyBoxInside2";
  inside3 = stage + "00toyBoxInside3";
  inside4 = stage + "00toyBoxInside4";
  jumpIn = stage + "00toyBoxJumpIn";
  jumpOut = stage + "00toyBoxJumpOut";
  AddToList({inside1, inside2, inside3, inside4});
}

void CatToysAnimations::ScratcherAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  jump1 = stage + "00toyScratcherJump1";
  jump1Down = stage + "00toyScratcherJump1down";
  jump2 = stage + "00toyScratcherJump2";
  jump2Down = stage + "00toyScratcherJump2down";
  jump3 = stage + "00toyScratcherJump3";
  jump3Down = stage + "00toyScratcherJump3down";
  rope = stage + "00toyScratcherRope";
  scratch = stage + "00toyScratcherScratch";
}

void CatToysAnimations::MassagerAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  massager1 = stage + "00toyMassager1";
  massager2 = stage + "00toyMassager2";
  AddToList({massager1, massager2});
}

void CatToysAnimations::BubbleMachineAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  bubbleDirection1 = stage + "00toyBubbleDirection1";
  bubbleDirection2 = stage + "00toyBubbleDirection2";
  bubbleDirection3 = stage + "00toyBubbleDirection3";
  bubbleIdle = stage + "00toyBubbleMachineIdle";
  AddToList({bubbleDirection1, bubbleDirection2, bubbleDirection3});
}

void BunnyToysAnimations::ObstacleCourse::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  course1 = stage + "00toyCourse1";
  AddToList({course1});
}

void BunnyToysAnimations::GrassBag::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  jumpIn1 = stage + "00toyGrassBagJumpIn1";
  jumpIn2 = stage + "00toyGrassBagJumpIn2";
  jumpOut1 = stage + "00toyGrassBagJumpOut1";
  jumpOut2 = stage + "00toyGrassBagJumpOut2";
  inside1 = stage + "00toyGrassBag1";
  inside2 = stage + "00toyGrassBag2";
  AddToList({inside1, inside2});
}

void BunnyToysAnimations::Trampoline::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  jumpIn1 = stage + "00toyTrampolineJumpIn1";
  jumpIn2 = stage + "00toyTrampolineJumpIn2";
  jumpOut1 = stage + "00toyTrampolineJumpOut1";
  jumpOut2 = stage + "00toyTrampolineJumpOut2";
  jumping1 = stage + "00toyTrampoline1";
  jumping2 = stage + "00toyTrampoline2";
  jumping3 = stage + "00toyTrampoline3";
  jumping4 = stage + "00toyTrampoline4";
  AddToList({jumping1, jumping2, jumping3, jumping4});
}

void BunnyToysAnimations::XylophoneAdult::UpdateNames(PetBehaviour& pet) {
  start = "adult00toyXylophoneStart";
  end = "adult00toyXylophoneEnd";
  play1 = "adult00toyXylophone1";
  play2 = "adult00toyXylophone2";
  play3 = "adult00toyXylophone3";
  play4 = "adult00toyXylophone4";
  AddToList({play1, play2, play3, play4});
}

void BunnyToysAnimations::XylophoneChild::UpdateNames(PetBehaviour& pet) {
  play1 = "child00toyXylophone1";
  play2 = "child00toyXylophone2";
  AddToList({play1, play2});
}

void ToysAnimations::BallAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  toyBall1 = stage + "00toyBall1";
  toyBall2 = stage + "00toyBall2";
  AddToList({toyBall1, toyBall2});
}

void ToysAnimations::BallsMachine::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  toy = stage + "05toy";
  toy0 = "adult00toy0";
  toy1 = stage + "00toy1";
  toy2 = stage + "00toy2";
  toy3 = stage + "00toy3";
  toyKick0 = stage + "00toyKick0";
  toyKick1 = stage + "00toyKick1";
}

void SleepAnimations::UpdateNames(PetBehaviour& pet) {
  sleep1 = "adult00sleep1";
  sleep2 = "adult00sleep2";
  sleep3 = "adult00sleep3";
  sleep4 = "adult00sleep4";
  sleepPrepare = "adult00sleepPrepare";
  jump = "adult00sleepJump";
  jumpStart = "adult00sleepJumpStart";
  jumpEnd = "adult00sleepJumpEnd";
  AddToList({sleep1, sleep2, sleep3, sleep4});
}

void WakeUpAnimations::UpdateNames(PetBehaviour& pet) {
  wakeUp1 = "adult00sleepWakeUp1";
  wakeUp2 = "adult00sleepWakeUp2";
  AddToList({wakeUp1, wakeUp2});
}

void HappyEmotionAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  confidentEmotion = "02emotionConfident";
  goofyEmotion = "02emotionGoofy";
  laughEmotion = "02emotionLaugh";
  mischievousEmotion = "02emotionMischievous";
  oopsEmotion = "02emotionOops";
  surprisedEmotion = "02emotionSurprised";
  thinkingEmotion = "02emotionThinking";
  toyEmotion = stage + "01toyEmotion";
  AddToList({confidentEmotion, goofyEmotion, laughEmotion, mischievousEmotion, oopsEmotion, surprisedEmotion, thinkingEmotion});
}

void SadEmotionAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  unhappyEmotion = stage + "01unhappyEmotion";
  angryEmotion = "02emotionAngry";
  boredEmotion = "02emotionBored";
  sadEmotion = "02emotionSad";
  sleepyEyes = stage + "01sleepyEyes";
  sleepyYawning = stage + "01sleepyYawning";
  refuseAction = stage + "00refuseAction";
  sleepyCondition = stage + "00sleepyCondition";
  unhappyCondition = stage + "00unhappyCondition";
  AddToList({angryEmotion, boredEmotion, sadEmotion});
}

void DirtAnimations::UpdateNames(PetBehaviour& pet) {
  dirty = "03dirty";
  dirt0 = "04dirt0";
  dirt1 = "04dirt1";
  dirt2 = "04dirt2";
  dirt3 = "04dirt3";
}

void DressUpAnimations::UpdateNamesWithoutPet() {
  idle = "adult00idle1";
  jump = "adult00dressupJump";
  jumpEnd = "adult00dressupJumpEnd";
  happy1 = "dressupHappy1";
  happy2 = "dressupHappy2";
  happy3 = "dressupHappy3";
  happy4 = "dressupHappy4";
  AddToList({happy1, happy2, happy3, happy4});
}

void CloseUpAnimations::UpdateNames(PetBehaviour& pet) {
  down = "adult00closeUpDown";
  idle1 = "adult00closeUpIdle1";
  idle2 = "adult00closeUpIdle2";
  idleInteraction = "adult00closeUpIdleInteraction";
  idleReaction = "adult00closeUpIdleReaction";
  stand = "adult00closeUpStand";
  AddToList({idle1, idle2});
}

void UnskippableAnimations::UpdateNames(PetBehaviour& pet) {
  const std::string stage = StageWord(pet);
  idleSpecial = stage + "00idleSpecial" + BreedWord(pet);
  AddToList({idleSpecial});
}

void SpecialAnimations::UpdateNames(PetBehaviour& pet) {
  for (AnimationType* one : std::initializer_list<AnimationType*>{&portal, &multiply, &husky, &chocEgg}) one->UpdateNames(pet);
}
void DogToysAnimations::UpdateNames(PetBehaviour& pet) {
  for (AnimationType* one : std::initializer_list<AnimationType*>{&piano, &waterToy, &lavaLamp, &swingTire}) one->UpdateNames(pet);
  const std::string stage = StageWord(pet);
  toySwingSausage = stage + "00toySwingSausage";
  toySwingSausageSmall = "adult00toySwingSausageSmall";
  toySwingSausageExtra = stage + "00toySwingSausageExtra";
  toySwingSausageSmallExtra = "adult00toySwingSausageSmallExtra";
}
void CatToysAnimations::UpdateNames(PetBehaviour& pet) {
  for (AnimationType* one : std::initializer_list<AnimationType*>{&box, &scratcher, &massager, &bubbleMachine}) one->UpdateNames(pet);
}
void BunnyToysAnimations::UpdateNames(PetBehaviour& pet) {
  for (AnimationType* one :
       std::initializer_list<AnimationType*>{&obstacleCourse, &grassBag, &trampoline, &xylophoneAdult, &xylophoneChild})
    one->UpdateNames(pet);
}
void ToysAnimations::UpdateNames(PetBehaviour& pet) {
  for (AnimationType* one : std::initializer_list<AnimationType*>{&dogs, &cats, &bunnies, &ball, &ballsMachine}) one->UpdateNames(pet);
}
void AnimationsNames::UpdateNames(PetBehaviour& pet) {
  for (AnimationType* one : std::initializer_list<AnimationType*>{&idle, &walk, &special, &run, &care, &talk, &toys, &sleep, &wakeUp,
                                                                  &happyEmotions, &sadEmotions, &dirt, &dressUp, &closeUp, &unskippable})
    one->UpdateNames(pet);
}
