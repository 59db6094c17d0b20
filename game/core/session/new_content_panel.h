#pragma once
// NewContentPanel: tells returning players once about new content. Closed, it never comes back.
// For the first update that has something to tell. A room that has it takes everybody who has finished the lesson for a returning player,
// to whom no new button is introduced.

#include "game/core/mono_singleton.h"

class NewContentPanel : public MonoSingleton<NewContentPanel> {
 public:
  static constexpr const char* UPDATE_STRING = "_update_panel_shown";
  Ref<Object> content;
  std::string updateName;
  FIELDS(content, updateName)
  void OnFirstRun() override;
  void Show();
  void Disable();
};

// An element of a content list that is made ready before the list shows.
class PrepareableContentElement : public Component {
 public:
  virtual void PrepareContent() = 0;
};
