/*
 * Lets a bunny sniff out chocolate eggs, one as a special action or several during a special idle.
 * Both ways lead to GrowGrass, which starts a routine on the new tuft itself: PopEgg adds an egg
 * to the wrapper and leaves it on the floor, while FindNothing only shows the grass come and go.
 * The single action learns of its egg through newestEgg_, which PopEgg fills while SniffOut waits
 * for the sniffing to end.
 */
#include "game/room/powers/choc_egg_spawn_special_action.h"

#include "game/core/ground/walk_bounds_manager.h"

REGISTER_COMPONENT(ChocEggSpawnSpecialAction);

using State = PetTypes::State;

// One place on or beyond the floor's edge is enough to refuse, even if the hunt would not have
// used it. Without a floor manager only the pet's depth counts.
bool ChocEggSpawnSpecialAction::HasRoom() const {
  const WalkBoundsManager* floor = WalkBoundsManager::instance.get();
  const auto isInside = [&](const Ref<Object>& place) {
    return !floor || (place->Position().x > floor->from->Position().x && place->Position().x < floor->to->Position().x);
  };
  return pet->Position().z >= minPetZToSpawn && isInside(specialActionSpawnPos) &&
         std::all_of(specialIdleSpawnPos.begin(), specialIdleSpawnPos.end(), isInside);
}

// --- one egg ------------------------------------------------------------------------------------

bool ChocEggSpawnSpecialAction::HasExecuteSequence() { return chocEggWrapper->GetAmountThatCanBeSpawned() > 0 && HasRoom(); }

void ChocEggSpawnSpecialAction::ExecuteSequence(PetBehaviour& bunny) {
  // Cleared first, or SniffOut could send the bunny to an egg from an earlier action.
  newestEgg_ = nullptr;
  GrowGrass(specialActionSpawnPos->Position(), true);
  engine::Routines::Start(bunny, SniffOut(bunny));
}

Routine ChocEggSpawnSpecialAction::SniffOut(PetBehaviour& bunny) {
  co_await Played(*bunny.GetAnimControl(), bunny.animNames.special.chocEgg.chocEggSniff);
  const bool eats = bunny.IsAdult() && Random::Range(0, EGG_EAT_CHANCE) == 0;
  // The wrapper may already have sent another pet to the fresh egg; the finder goes first.
  if (eats && newestEgg_ && newestEgg_->assignedPet) newestEgg_->CancelPetGoingToAction(newestEgg_->assignedPet.get());
  if (eats && newestEgg_ && newestEgg_->CanPetBeAssigned()) bunny.SetWalkToAction(newestEgg_.get());
  else bunny.OnActionFinish(false);
}

// --- as many as there are -----------------------------------------------------------------------

bool ChocEggSpawnSpecialAction::TryExecuteSpecialIdle(PetBehaviour& bunny) {
  if (!HasRoom()) return bunny.SetToIdle(true), true;
  const int eggs = Clamp(chocEggWrapper->GetAmountThatCanBeSpawned(), 0, SPECIAL_IDLE_EGG_SPAWN_AMOUNT);
  bunny.SetOnlyState(State::ChocEggSniffingOut);
  const std::string& animation = eggs == 0 ? bunny.animNames.special.chocEgg.specialIdleConfused : bunny.animNames.idle.idleSpecial;
  bunny.GetAnimControl()
      ->SetAnimation(animation, 0)
      .SetOnComplete(bunny, [&bunny](auto&) { bunny.SetToIdle(true); })
      .SetOnInterrupt(*this, [this](auto&) { hunt_.reset(); });
  // Made after SetAnimation: should that call interrupt an earlier hunt, its callback clears the
  // old owner and not this one.
  hunt_ = std::make_unique<Tracked>();
  engine::Routines::Start(*hunt_, Hunt(eggs));
  return true;
}

Routine ChocEggSpawnSpecialAction::Hunt(int eggs) {
  std::vector<Vec3> places;
  for (const auto& place : specialIdleSpawnPos)  // in a new order every time
    places.insert(places.begin() + Random::Range(0, static_cast<int>(places.size()) + 1), place->Position());
  co_await Seconds(SPECIAL_IDLE_EGG_SPAWN_DELAY);
  // With eight eggs in the room, 10 - 8 = 2 tufts grow, each with an egg. With ten, eggs is 0 and
  // up to four empty tufts grow instead.
  const int tufts = std::min(eggs > 0 ? eggs : SPECIAL_IDLE_EGG_SPAWN_AMOUNT, static_cast<int>(places.size()));
  for (int i = 0; i < tufts; ++i) {
    GrowGrass(places[static_cast<std::size_t>(i)], eggs > 0);
    co_await Seconds(eggs > 0 ? SPECIAL_IDLE_EGG_SPAWN_INTERVAL : SPECIAL_IDLE_NO_EGGS_SPAWN_INTERVAL);
  }
}

// --- grass --------------------------------------------------------------------------------------

// What has begun to grow finishes by itself, whatever becomes of the bunny.
void ChocEggSpawnSpecialAction::GrowGrass(Vec3 place, bool withEgg) {
  Object* tuft = engine::Templates::Make(grassPrefab, eggsHolder.get());
  auto* grass = tuft ? tuft->GetInChildren<AnimationsController>() : nullptr;
  if (!grass) return;
  // SpawnNewEgg adds the offset again, so the egg's recorded place is the spot itself at height 0:
  // for x = 5 and an offset of 1 the tuft stands at 4 and the egg belongs at 5.
  tuft->SetPosition(Vec3(place.x, 0, place.z) - spawnOffset);
  engine::Routines::Start(*grass, withEgg ? PopEgg(*tuft, *grass) : FindNothing(*tuft, *grass));
}

Routine ChocEggSpawnSpecialAction::PopEgg(Object& tuft, AnimationsController& grass) {
  co_await Played(grass, GRASS_GROW_ANIMATION);
  // The local reference stays with this tuft's egg, as other tufts of a hunt overwrite newestEgg_
  // meanwhile.
  const Ref<ChocEggAction> egg = newestEgg_ = SpawnNewEgg(tuft);
  co_await Played(grass, GRASS_EGG_POP_ANIMATION);
  if (auto* joint = tuft.GetInChildren<engine::BoneFollower>()) joint->SetEnabled(false);  // or the egg would sink with the grass
  if (egg) Tweens::Move(egg->object(), egg->GetChocEggData().position, 0.2f);
  co_await Played(grass, GRASS_DISAPPEAR_ANIMATION);
  if (egg) {
    // The egg hangs below the tuft until now and would be destroyed along with it.
    egg->object().SetParent(eggsHolder.get());
    egg->Settle();
  }
  tuft.Destroy();
}

Routine ChocEggSpawnSpecialAction::FindNothing(Object& tuft, AnimationsController& grass) {
  co_await Played(grass, GRASS_GROW_ANIMATION);
  co_await Played(grass, GRASS_DISAPPEAR_ANIMATION);
  tuft.Destroy();
}

ChocEggAction* ChocEggSpawnSpecialAction::SpawnNewEgg(Object& tuft) {
  if (chocEggWrapper->GetAmountThatCanBeSpawned() <= 0) return nullptr;  // two hunts may have met
  auto* joint = tuft.GetInChildren<engine::BoneFollower>();
  return chocEggWrapper->AddEgg({Random::Pick(eggColors), tuft.Position() + spawnOffset}, joint ? &joint->object() : &tuft);
}
