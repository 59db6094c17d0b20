#pragma once
// NewContentPanel: tells returning players once about new content. Closed, it never comes back.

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
