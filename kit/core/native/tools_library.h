#pragma once
// ToolsLibrary: the native tools library, as this machine can offer it. What it keeps lasts outside the folder of saved games, so that
// neither a snapshot nor a wiped game touches it: the encrypted values, the device's id, who was sent to which game.

namespace Quillon {

struct ToolsLibrary {
  static constexpr const char* BRIDGE = "com.quillon.tools.velmor.VelmorBridge";
  static void Install();  // at program start
};

}  // namespace Quillon
