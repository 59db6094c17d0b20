/*
 * Asks for the sum of two random numbers and tells the lock that opened the gate how it ended.
 * Show keeps the lock and sets up the question; SubmitAnswer and Close both go through End, which
 * fires one of the lock's signals and hides the gate. OnFrame scales the gate up while it is
 * visible.
 */
#include "kit/core/misc/parental_gate.h"

void ParentalGate::OnFirstRun() {
  if (!lockObj) Hide();  // unless it has been asked already
}

void ParentalGate::Show(ParentalGateButtonLock* lock) {
  lockObj = lock;
  if (!parentalGateOn) return End(&ParentalGateButtonLock::onCorrectAnswer);
  scale = velocity = 0;
  object().SetLocalScale(engine::Vec3(0));
  GenerateQuestion();
  if (childrenObj) childrenObj->SetActive(true);
}

void ParentalGate::GenerateQuestion() {
  const int val1 = engine::Random::Range(min, max), val2 = engine::Random::Range(min, max);
  result = val1 + val2;
  const std::string start = questionText.empty() ? "" : questionText + " ";
  if (questionObj) questionObj->Set(engine::Format("{0}{1} + {2} = ?", start, val1, val2));
  AssignAnswerValues();
}

void ParentalGate::AssignAnswerValues() {
  // Each number lies between min and max - 1. With 1 and 9 the sums run from 2 to 16, which makes
  // 15. Without this limit GetWrongInt would search forever once every sum is taken.
  const auto most = static_cast<std::size_t>(std::max(2 * (max - min) - 1, 1));  // so many sums there are
  answers = {result};
  while (answers.size() < std::min(answersObj.size(), most)) answers.push_back(GetWrongInt());
  std::ranges::sort(answers);
  if (answersObj.size() > most) engine::Log::Error("The gate has more buttons than there are answers", Name());
  for (std::size_t i = 0; i < answersObj.size(); ++i) {
    answersObj[i]->object().SetActive(i < answers.size());
    if (i < answers.size()) answersObj[i]->object().GetInChildren<engine::Text>()->Set(std::to_string(answers[i]));
  }
}

int ParentalGate::GetWrongInt() const {
  // The right result is already among the answers, so it can't come back as a wrong one.
  for (;;) {
    const int candidate = engine::Random::Range(min, max) + engine::Random::Range(min, max);
    if (std::ranges::find(answers, candidate) == answers.end()) return candidate;
  }
}

void ParentalGate::SubmitAnswer(engine::Button* button) {
  const auto* label = button ? button->object().GetInChildren<engine::Text>() : nullptr;
  const bool isRight = label && label->text == std::to_string(result);
  End(isRight ? &ParentalGateButtonLock::onCorrectAnswer : &ParentalGateButtonLock::onWrongAnswer);
}
void ParentalGate::Close() { End(&ParentalGateButtonLock::onClose); }

// A second finger on another button, while the gate closes, is no second answer.
void ParentalGate::End(engine::Signal<> ParentalGateButtonLock::*outcome) {
  // Emptied before the signal fires: a handler may call Show with a new lock, and a repeated End
  // finds none to tell.
  const auto lock = std::exchange(lockObj, nullptr);
  if (lock) (*lock.*outcome)();
  if (!lockObj) Hide();  // what followed may have asked again
}
void ParentalGate::Hide() {
  lockObj = nullptr;
  if (childrenObj) childrenObj->SetActive(false);
}

// Critically damped: quick, and never too large. It goes on while the game is paused.
void ParentalGate::OnFrame() {
  if (!childrenObj || !childrenObj->IsActive()) return;
  // With smoothTime 0.1 the pull is 20. A first frame of 0.02 s gives off = -1, moved = -0.4 and
  // left = 0.67, so the scale becomes 1 - 1.4 * 0.67, about 0.06.
  const float pull = 2 / smoothTime, step = engine::Time::UnscaledDelta(), left = std::exp(-pull * step);
  const float off = scale - 1, moved = (velocity + pull * off) * step;
  velocity = (velocity - pull * moved) * left;
  scale = 1 + (off + moved) * left;
  object().SetLocalScale(engine::Vec3(scale));
}

template <class T>
static T* Part(const engine::Argument& with) {
  const auto object = engine::ArgumentAs<engine::Ref<engine::Object>>(with);
  return object ? object->Get<T>() : nullptr;
}
REGISTER_COMPONENT(ParentalGateButtonLock);
REGISTER_COMPONENT(ParentalGate)
    .Operation("Show", [](ParentalGate& gate, const engine::Argument& with) { gate.Show(Part<ParentalGateButtonLock>(with)); })
    .Operation("SubmitAnswer", [](ParentalGate& gate, const engine::Argument& with) { gate.SubmitAnswer(Part<engine::Button>(with)); })
    .Operation("Close", &ParentalGate::Close)
    .Operation("Hide", &ParentalGate::Hide);
