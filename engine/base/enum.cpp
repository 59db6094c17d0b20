#include "engine/base/enum.h"

#include "engine/base/text.h"

namespace engine {

// Numbers the entries as the compiler does: "A, B = 5, C" gives 0, 5 and 6. Base 0 lets strtol
// read hexadecimal values as well.
EnumTable ReadEnumText(const char* text) {
  EnumTable table;
  int next = 0;
  for (const std::string& entry : Split(text, ',', false)) {
    const std::size_t equals = entry.find('=');
    const std::string name(Trim(std::string_view(entry).substr(0, equals)));
    if (name.empty()) continue;
    if (equals != entry.npos) next = static_cast<int>(std::strtol(entry.c_str() + equals + 1, nullptr, 0));
    table.emplace_back(next++, name);
  }
  return table;
}

}  // namespace engine
