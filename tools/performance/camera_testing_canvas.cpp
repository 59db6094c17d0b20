// CameraTestingCanvas: how the room's camera answers a finger, changed while one tries it.

#include "game/core/view/camera_movement_controller.h"
#include "tools/performance/test_panel.h"

// Edits four numbers of the camera controller as texts. They are read from the camera once, in
// OnCreated, and typing changes just the text; the camera gets the numbers when "Set" or "Reset"
// is pressed.
class CameraTestingCanvas : public Component {
 public:
  FIELDS()
  void OnCreated() override;
  void ResetCanvasValues();
  void OnSetButton();
  void OnResetButton();

 private:
  struct Value {
    const char* name;
    // A pointer to the member, so that one loop can read or write whichever number the row stands
    // for.
    float CameraMovementController::*of;
    float original = 0;
    std::string text{};
    bool isWrong = false;
  };
  void Fill(TestPanel::Page& page);
  void AddField(TestPanel::Page& page, Value& value);

  // The page's functions hold references to these elements, so they must stay where they are; a
  // container that moves its elements would break the fields.
  std::array<Value, 4> values_{{{"Glides from", &CameraMovementController::inertiaBeginThresh},
                                {"Glide force", &CameraMovementController::inertiaForce},
                                {"Glide slows by", &CameraMovementController::speedDecreaseSpeed},
                                {"Sensitivity", &CameraMovementController::cameraSensitivityAndroid}}};
};

// The originals have to be read before ResetCanvasValues makes the texts from them. Without a
// camera they stay 0, and Fill shows a message in place of the fields.
void CameraTestingCanvas::OnCreated() {
  if (CameraMovementController* camera = CameraMovementController::instance.get())
    for (Value& value : values_) value.original = camera->*value.of;
  ResetCanvasValues();
  TestPanel::PageOf(*this).FillWith([this](TestPanel::Page& page) { Fill(page); });
}

void CameraTestingCanvas::ResetCanvasValues() {
  for (Value& value : values_) value.text = engine::NumberText(engine::ShortestDouble(value.original)), value.isWrong = false;
}

// All of them or none.
void CameraTestingCanvas::OnSetButton() {
  // A first pass reads every text, a second one writes. If the first text is "2" and the second
  // "x", the function returns with the second marked wrong and the camera untouched.
  std::array<float, 4> read{};
  for (std::size_t i = 0; i < values_.size(); ++i) {
    const std::optional<double> number = engine::ParseNumber(values_[i].text);
    // Infinity and not-a-number can be parsed, yet are refused like text that is no number.
    values_[i].isWrong = !number || !std::isfinite(*number);
    if (values_[i].isWrong) return;
    read[i] = static_cast<float>(*number);
  }
  if (CameraMovementController* camera = CameraMovementController::instance.get())
    for (std::size_t i = 0; i < values_.size(); ++i) camera->*values_[i].of = read[i];
}

// Takes the same way as "Set": the texts go back to the originals first and are then read into the
// camera.
void CameraTestingCanvas::OnResetButton() {
  ResetCanvasValues();
  OnSetButton();
}

void CameraTestingCanvas::AddField(TestPanel::Page& page, Value& value) {
  page.Field(
      value.name, [&value] { return value.text; },
      [&value](const std::string& text) {
        value.text = text;
        // The mark goes as soon as one types; the new text is judged at the next "Set".
        value.isWrong = false;
      });
  // Takes the last input field on the page, so it must follow page.Field before anything else adds
  // one.
  auto* field = page.object().GetAllInChildren<engine::InputField>(true).back();
  page.EveryFrame([&value, frame = field->Get<Image>()] {
    frame->sprite = Asset<engine::Sprite>(value.isWrong ? "club/controls:field-wrong" : "club/controls:field");
  });
}

void CameraTestingCanvas::Fill(TestPanel::Page& page) {
  if (!CameraMovementController::instance) return page.Text("This scene's view can't be moved.");
  for (Value& value : values_) AddField(page, value);
  page.Buttons({{"Set", [this] { OnSetButton(); }}, {"Reset", [this] { OnResetButton(); }}});
}

REGISTER_COMPONENT(CameraTestingCanvas);
