/*
 * Reads the settings from the table "kit" on first use, or takes the defaults without one, and
 * keeps them until Set replaces them.
 */
#include "kit/core/kit_settings.h"

namespace Quillon {

static std::optional<KitSettings> current;

const KitSettings& KitSettings::Get() {
  if (!current) {
    const engine::Table<KitSettings> shipped("kit");
    current = shipped ? static_cast<const KitSettings&>(*shipped) : KitSettings();
  }
  return *current;
}
void KitSettings::Set(KitSettings settings) { current = std::move(settings); }

}  // namespace Quillon
