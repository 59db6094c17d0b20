/*
 * Hides a bunny, lets three clones run about in its place and puts it back where the real clone
 * stands. The start animation leads to Split, which hides the pet and starts SpawnClones; the
 * clones report back through OnCloneDisappear, and the real one's report leads to RevealRealBunny.
 * clonedPet ties the steps together: Split sets it, and it is cleared when the bunny goes idle
 * again or when ResetSpecialActionController cuts the sequence short. petScale holds the size to
 * return to.
 */
#include "game/room/powers/multi_bunny_controller.h"

#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(MultiBunnyController);

using Sounds::SoundsController;

namespace {
constexpr const char *kSplitSound = "VQ-bunny-adult00multi-split", *kMergeSound = "VQ-bunny-adult00multi-merge";
constexpr const char* kCheers = "adult00idleSpecialBlackBunny";
constexpr float kNearby = 1.3f;

AudioSource* VoiceOf(const AnimationsController& control) {
  return control.audioSources.empty() ? nullptr : control.audioSources.front().get();
}
}  // namespace

// The first time a child need not wait for it.
bool MultiBunnyController::ShouldForceStartExecuteSequence() { return SavedStats::GetStat(Stats::MULTIPLY_SEQUENCE_SHOWN) == 0; }

// --- one becomes three --------------------------------------------------------------------------

void MultiBunnyController::ExecuteSequence(PetBehaviour& pet) {
  // Stored before the animation starts, so a sequence that is interrupted counts as shown too.
  SavedStats::SetStat(Stats::MULTIPLY_SEQUENCE_SHOWN, 1);
  multiplyAnimations.UpdateNames(pet);
  // The pet is held as a Ref and tested on completion, because it may be gone by the time the
  // animation ends.
  petAnimControl->SetAnimation(multiplyAnimations.multiStart, 0).SetOnComplete(*this, [this, pet = Ref(&pet)](auto&) {
    if (pet) Split(*pet);
  });
}

void MultiBunnyController::Split(PetBehaviour& pet) {
  if (SoundsController::instance) SoundsController::instance->PlayOnce(kSplitSound, false, VoiceOf(*petAnimControl));
  // Must come before ShowPet and PlaySmoke, which use clonedPet without a check.
  clonedPet = &pet;
  petScale = pet.object().LocalScale();
  ShowPet(false);
  PlaySmoke();
  pet.DisableObstacle();
  revealedCount = 0;
  spawning_ = StartRoutine(SpawnClones());
}

Routine MultiBunnyController::SpawnClones() {
  co_await NextFrame();  // the ground under the bunny becomes free
  realBunnyIndex = Random::Range(0, CLONES_COUNT);
  // CLONES_COUNT / 2 is the whole number 1, so the row is centred on the bunny. With the bunny at
  // x = 10 and a distance of 2.6 the places are 7.4, 10 and 12.6, and the middle one is moved 0.5
  // in z.
  const Vec3 first = clonedPet->Position() - Vec3(spawnDistance * (CLONES_COUNT / 2), 0, 0);
  for (int i = 0; i < CLONES_COUNT; ++i) {
    const bool isMiddle = i == CLONES_COUNT / 2;
    Vec3 place = first + Vec3(spawnDistance * static_cast<float>(i), 0, isMiddle ? MIDDLE_PET_Z_OFFSET : 0);
    if (NavMeshController::instance) place = NavMeshController::instance->FindPositionWithinNavmesh(place, kNearby).second;
    Object* made = engine::Templates::Make(multiBunnyClonePrefab, clonedPet->GetPetContainer(), &place);
    auto* clone = made ? made->Get<MultiBunnyClone>() : nullptr;
    if (!clone) continue;
    clone->Clone(*clonedPet, i == realBunnyIndex, *this);
    // The real clone has a time limit from the start; OnCloneDisappear later gives it another one
    // when the false clones are gone.
    if (i == realBunnyIndex) clone->StartCloneExitTimer(LONGEST_SEARCH);
    spawnedClones.emplace_back(clone);
  }
}

// --- and three become one -----------------------------------------------------------------------

void MultiBunnyController::OnCloneDisappear(bool isReal) {
  ++revealedCount;
  if (isReal) return RevealRealBunny();
  // With three clones the first false one makes the count 1 and nothing follows; the second makes
  // it 2, and the real clone gets the exit timer of realCloneExitTimer seconds.
  if (revealedCount < CLONES_COUNT - 1) return;
  for (const auto& clone : spawnedClones)
    if (clone && clone->IsReal()) clone->StartCloneExitTimer(realCloneExitTimer);
}

void MultiBunnyController::RevealRealBunny() {
  const Ref<PetBehaviour> pet = clonedPet;
  const auto real = std::find_if(spawnedClones.begin(), spawnedClones.end(), [](auto& clone) { return clone && clone->IsReal(); });
  if (!pet || real == spawnedClones.end()) return;
  using Direction = NavmeshMovable::Direction;
  // Direction and place are read now, because DestroyClones empties the list that real points
  // into.
  const Direction facing = (*real)->GetCurrentDirection();
  const Vec3 place = (*real)->object().Position();
  if (SoundsController::instance) SoundsController::instance->PlayOneShot(kMergeSound, VoiceOf(*petAnimControl), 1);
  if (facing != Direction::NotSet) pet->SetRotation(facing == Direction::Right ? PetTypes::Rotation::Right : PetTypes::Rotation::Left);
  DestroyClones();
  pet->SetPosition(place);
  PlaySmoke();
  ShowPet(true);
  pet->SetToObstacle();
  // Shrunk to nothing just after it is shown, so that the tween can grow it back to petScale.
  pet->object().SetLocalScale({0, 0, 0});
  petAnimControl->SetAnimation(MultiBunnyClone::APPEAR_ANIM, 0, true);
  scaleInTweenId = Tweens::Scale(pet->object(), petScale, SCALE_IN_DURATION)
                       .OnComplete([this] {
                         petAnimControl->SetAnimation(kCheers, 0).SetOnComplete(*this, [this](auto&) {
                           // clonedPet is emptied before SetToIdle, so a reset that this call
                           // might cause finds no bunny to restore.
                           if (auto whole = std::exchange(clonedPet, nullptr)) whole->SetToIdle(true);
                         });
                       })
                       .Id();
}

void MultiBunnyController::ResetSpecialActionController(PetBehaviour& pet) {
  if (pet.GetCurrentState() != specialActionState) return;
  // Stopped first, or the routine could still add clones after the list has been cleared.
  spawning_.Stop();
  Tweens::Cancel(scaleInTweenId);
  // Null while the start animation is still playing, as nothing has been hidden yet.
  if (clonedPet) {
    ShowPet(true);
    clonedPet->object().SetLocalScale(petScale);
    std::exchange(clonedPet, nullptr)->SetToIdle(true);
  }
  DestroyClones();
}

void MultiBunnyController::DestroyClones() {
  // The list is emptied before the loop, so code that is called back from DestroyClone sees no
  // clones.
  for (const auto& clone : std::exchange(spawnedClones, {}))
    if (clone) clone->DestroyClone();
}

// A hidden bunny can't be touched either: where it was, its doubles run about.
void MultiBunnyController::ShowPet(bool shown) {
  petAnimControl->SetAlpha(shown ? 1 : 0);
  if (clonedPet->collidersHolder) clonedPet->collidersHolder->SetActive(shown);
  shown ? clonedPet->EnableUiModule() : clonedPet->DisableUiModule();
}

void MultiBunnyController::PlaySmoke() {
  const Vec3 place = clonedPet->Position() + SMOKE_PLACE;
  engine::Templates::Make(smokeAnimation, clonedPet->GetPetContainer(), &place);
}
