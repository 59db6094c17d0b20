#pragma once
// PetData: what is saved of a pet, one record per breed. It is built anew at every save and read once when the pet starts.

#include <string>
#include <vector>

#include "game/core/words.h"

struct PetNeedData {
  int typeIndex = 0;  // the need's place in the pet's list, not its kind
  float value = 0;
  int needsPassedSinceAssigned = 0;
  FIELDS(typeIndex, value, needsPassedSinceAssigned)
};

// A record: its name and all names in it are data, as players have them in their files.
class PetData {
 public:
  std::vector<PetNeedData> needs;
  float hatchTime = 0, sleepTime = 0, timeSinceLastCloseUp = 0;  // the last one is always 0 and only kept for older readers
  int currentNeedIndex = -1, bedPositionIndex = -1, age = 0;
  std::vector<std::string> attachments;  // the clothes it wears
  float ageAlpha = 0, totalHatchTime = 0;
  int attachedCompanion = 0;  // its kind, 0 without one
  FIELDS(needs, hatchTime, sleepTime, timeSinceLastCloseUp, currentNeedIndex, bedPositionIndex, age, attachments, ageAlpha, totalHatchTime,
         attachedCompanion)
};
