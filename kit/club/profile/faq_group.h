#pragma once
// Questions and answers. FAQGroup makes an entry for each question of one long text; a tap unfolds the answer of an entry.

#include <string>
#include <vector>

#include "engine/engine.h"
#include "kit/club/ui/layout/stacking.h"

namespace Quillon::Subscription::UI {

class FAQChildView : public engine::Component {
 public:
  engine::Ref<engine::Object> root, holder;  // root: what grows
  engine::Ref<engine::Image> background, arrow;
  engine::Ref<engine::Text> header, body;
  engine::Vec3 closedArrowRotation{0, 0, 0}, openArrowRotation{0, 0, 0};
  float openCloseTime = 0.5f;
  float bodyBottomSpacing = 0;
  bool dynamicHeader = false;  // long questions get more room
  float headerSpacing = 0;
  FIELDS(NEEDED(root), holder, background, arrow, NEEDED(header), NEEDED(body), closedArrowRotation, openArrowRotation, openCloseTime,
         bodyBottomSpacing, dynamicHeader, headerSpacing)

  void Setup(const std::string& headerText, const std::string& bodyText);
  void OnDisabled() override;
  void OnFrame() override;
  void OnPointerClick(engine::PointerEvent&) override;

 private:
  void Transition(float seconds);
  void PlaceHeader();
  float transitionTimer_ = 0;  // 0 closed, openCloseTime open
  bool isClosing_ = true;
  struct Shown {
    float width = 0;
    std::size_t letters = 0;
    bool operator==(const Shown&) const = default;
  } shown_;  // what the heights were made for
};

class FAQGroup : public engine::Component {
 public:
  static constexpr const char *SECTION_SEPARATOR = "<section_end>", *QUESTION_SEPARATOR = "<question_end>";
  engine::Ref<engine::Object> root, childViewHolder;
  engine::TemplateName childViewPrefab;
  engine::Ref<SimpleVerticalLayout> holderScrollLayout;
  engine::Ref<engine::Text> faqHeader;
  FIELDS(root, NEEDED(childViewPrefab), childViewHolder, holderScrollLayout, faqHeader)
  void UpdateUI();
  void OnEnabled() override { UpdateUI(); }

 private:
  void Show(const std::vector<std::pair<std::string, std::string>>& questions);
  std::vector<engine::Ref<FAQChildView>> childViews_;
};

}  // namespace Quillon::Subscription::UI
