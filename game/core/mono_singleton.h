#pragma once
// MonoSingleton: base of the game's managers. One instance of a class is reachable from everywhere; of several copies the
// first wins, and a later one removes its own object when it is created.
//
//   class Clock : public MonoSingleton<Clock> {
//     void OnCreated() override {
//       if (!Claim()) return;   // a later copy stops here, or it would reset what the first one holds
//       ...
//     }
//   };

#include "game/core/words.h"

template <class T>
class MonoSingleton : public Component {
 public:
  // The live instance, or none where the scene has no such manager. What scenes/Persistent.json makes (GameManager, DataHandler,
  // ScenesManagement) is there before the first scene and needs no question.
  static inline Ref<T> instance;

  void OnCreated() override { Claim(); }
  void OnEnded() override {
    if (instance.WasSetTo(static_cast<T*>(this))) instance = nullptr;
  }

 protected:
  // Makes this the instance. False for a later copy, whose object then ends with the frame.
  bool Claim() {
    if (instance && instance.get() != this) {
      object().Destroy();
      return false;
    }
    instance = static_cast<T*>(this);
    return true;
  }
};
