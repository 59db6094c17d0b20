#pragma once
// Two components that do one thing to their object: DestroyOnDisable ends it when it is hidden,
// DisableOnAwake hides it when it is created.
// For what code makes: content says "active": false, and an effect "destroysObject".

#include "game/core/words.h"

class DestroyOnDisable : public Component {
 public:
  FIELDS()
  void OnDisabled() override { object().Destroy(); }
};

class DisableOnAwake : public Component {
 public:
  FIELDS()
  void OnCreated() override { object().SetActive(false); }
};
