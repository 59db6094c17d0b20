#pragma once
// NewContentPanel: tells players whose game is older than an update once, in pictures, what it has brought. It comes after the pets'
// greeting; closed, it never comes back. For new players everything is new: they never see it.

#include "game/core/mono_singleton.h"

class NewContentPanel : public MonoSingleton<NewContentPanel> {
 public:
  static constexpr const char* UPDATE_STRING = "_update_panel_shown";
  Ref<Object> content;
  std::string updateName;
  FIELDS(content, updateName)
  void OnFirstRun() override;
  bool WasClosed() const;
  void Show();
  void Disable();

 private:
  Routine ShowInTurn();
};

// An element of a content list that is made ready before the list shows.
class PrepareableContentElement : public Component {
 public:
  virtual void PrepareContent() = 0;
};
