#pragma once
// CopyWhileShown: shows once more what stands elsewhere in the interface, as it is in that moment: how far one came, on the screen at a
// game's end. The copy lies in the middle of this object and takes its scale.

#include "game/core/words.h"

class CopyWhileShown : public Component {
 public:
  Ref<Object> element;
  FIELDS(NEEDED(element))
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<Object> copy_;
};
