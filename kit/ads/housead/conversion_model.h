#pragma once
// ConversionModel: how far a campaign wants to know that players come, as the library of the maker's own ads tells it.

#include <string>
#include <vector>

#include "engine/base/fields.h"

namespace Quillon {

struct ConversionLevel {
  std::string keyword, link;  // the step, and the address to call when it is reached
  FIELDS(keyword, link)
};
struct ConversionModel {
  std::string name, keyword, ad_type;  // the keyword says who acts on it
  std::vector<ConversionLevel> levels;
  FIELDS(name, keyword, ad_type, levels)
};

}  // namespace Quillon
