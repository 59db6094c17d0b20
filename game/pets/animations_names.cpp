/*
 * Turns name patterns into the animation names of one pet, and lists which animations each rig is
 * asked to have. Fill walks a set and its parts, puts stage and breed into the patterns and
 * rebuilds the lists. AddPatterns walks the same tree to gather the bare patterns, which
 * PlayedByPets expands for child and adult and for the breeds of a rig.
 */
#include "game/pets/animations_names.h"

#include "engine/skeleton/rig_check.h"
#include "game/pets/pet_behaviour.h"

namespace {

std::string Replaced(std::string_view pattern, std::string_view stage, std::string_view breed) {
  std::string name;
  for (const char c : pattern) c == '*' ? name += stage : c == '&' ? name += breed : name += c;
  return name;
}

// Breeds that are neither cat nor bunny by name are dogs.
std::string RigOf(const std::string& breed) { return breed.ends_with("Cat") ? "cat" : breed.ends_with("Bunny") ? "bunny" : "dog"; }

engine::AnimationWishes PlayedByPets() {
  const AnimationsNames names;
  engine::AnimationWishes wishes;
  for (const std::string rig : {"dog", "cat", "bunny"}) {
    std::vector<std::string_view> patterns{
        "*02land", "06age", "07ageDiaperPacifier", "child00hello", "adult00birthdayGrow", "adult00birthdayGrowHappy"};
    names.AddPatterns(rig, patterns);
    for (const std::string_view pattern : patterns)
      for (const std::string_view stage : {"child", "adult"})
        for (const auto& [number, breed] : engine::EnumEntries<PetBehaviour::Breed>())
          if (RigOf(breed) == rig) wishes.push_back({rig, Replaced(pattern, stage, engine::ToUpperFirst(breed))});
  }
  for (const char* rig : {"dog", "cat"}) wishes.push_back({rig, "08sparkle"});
  for (const char variant : std::string_view("123456")) wishes.push_back({"dog", std::string("adult00idleSpecialHuskyDog") + variant});
  // A pattern without * or & gives the same name for each stage and breed. unique drops only equal
  // neighbours, hence the sort.
  std::sort(wishes.begin(), wishes.end());
  wishes.erase(std::unique(wishes.begin(), wishes.end()), wishes.end());
  return wishes;
}
ASK_FOR_ANIMATIONS(PlayedByPets);

}  // namespace

AnimationType::AnimationType(AnimationType* whole, std::string_view rig) : rig_(rig) {
  if (whole) whole->parts_.push_back(this);
}

void AnimationType::UpdateNames(const PetBehaviour& pet) {
  Fill(engine::ToLower(EnumName(pet.stage)), engine::ToUpperFirst(EnumName(pet.breed)), &pet);
}

void AnimationType::Fill(std::string_view stage, std::string_view breed, const PetBehaviour* pet) {
  animations.clear();
  bool maybeLacks = false;
  for (Name* name : names_) {
    // The pattern stays as it is, so a set can be filled again: "*00walk1" gives "child00walk1"
    // and later "adult00walk1".
    name->assign(Replaced(name->pattern, stage, breed));
    if (name->use == kListed || name->use == kListedIfThere) animations.push_back(*name);
    maybeLacks |= name->use == kListedIfThere;
  }
  // Without a pet there is nobody to ask, and the list keeps names that may be lacking.
  if (pet && maybeLacks) animations = pet->FilterAvailableAnimations(animations);
  for (AnimationType* part : parts_) part->Fill(stage, breed, pet);
}

void AnimationType::AddPatterns(std::string_view rig, std::vector<std::string_view>& patterns) const {
  // Leaves out the whole branch, so parts inside need no rig of their own.
  if (!rig_.empty() && rig_ != rig) return;
  for (const Name* name : names_)
    if (name->use == kNamed || name->use == kListed) patterns.push_back(name->pattern);
  for (const AnimationType* part : parts_) part->AddPatterns(rig, patterns);
}

std::string AnimationType::GetRandom(Vec2 range) const {
  if (animations.empty()) return "";
  const bool whole = glm::dot(range, range) < 1e-10f;
  // Indices past the list are clamped, not drawn again: {0, 5} on three names gives the last one
  // for 2, 3 and 4.
  return GetByIndex(whole ? GetRandomIndex() : Random::Range(static_cast<int>(range.x), static_cast<int>(range.y)));
}
std::string AnimationType::GetByIndex(int index) const {
  return animations.empty() ? "" : animations[static_cast<std::size_t>(Clamp(index, 0, GetListCount() - 1))];
}
