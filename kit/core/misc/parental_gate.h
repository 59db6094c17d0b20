#pragma once
// ParentalGate: a sum that only grown-ups do in their heads, asked before something leads out of the game. A button that needs it shows
// the gate with its own lock, which knows what follows:
//
//   "ParentalGateButtonLock": { "onCorrectAnswer": [ ... ] },
//   "Button": { "onClick": [ { "on": "/HUD/Gate", "call": "Show", "with": { "object": "." } } ] }

#include "engine/engine.h"

class ParentalGateButtonLock : public engine::Component {
 public:
  engine::Signal<> onCorrectAnswer, onWrongAnswer, onClose;
  FIELDS(onCorrectAnswer, onWrongAnswer, onClose)
};

class ParentalGate : public engine::Component {
 public:
  bool parentalGateOn = true;  // off: everybody may pass
  std::string questionText = "What is";
  engine::Ref<engine::Text> questionObj;
  engine::Ref<engine::Object> childrenObj;              // all that is seen of the gate
  std::vector<engine::Ref<engine::Button>> answersObj;  // each with a text below it
  int min = 1, max = 9;                                 // the numbers of the sum, without the upper one
  float smoothTime = 0.1f;                              // it pops up in about this time
  FIELDS(parentalGateOn, questionText, questionObj, childrenObj, answersObj, min, max, smoothTime)

  void Show(ParentalGateButtonLock* lock);
  void SubmitAnswer(engine::Button* button);  // there is one try for each question
  void Close();
  void Hide();

  void OnFirstRun() override;
  void OnFrame() override;

 private:
  void GenerateQuestion();
  void AssignAnswerValues();
  int GetWrongInt() const;
  void End(engine::Signal<> ParentalGateButtonLock::*outcome);

  engine::Ref<ParentalGateButtonLock> lockObj;
  std::vector<int> answers;  // on the buttons, ascending
  int result = 0;
  float scale = 0, velocity = 0;
};
