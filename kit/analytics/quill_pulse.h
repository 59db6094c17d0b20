#pragma once
// QuillPulse: the front through which the game reports events to whatever analytics package is there.

#include "kit/core/quill_pulse_listener.h"

namespace Quillon {

struct QuillPulse {
  static void TrackEvent(const std::string& event_name, const std::string& category, const std::string& action, const std::string& label,
                         std::optional<double> value = {}, IQuillPulseBaseListener::OnSent on_sent = {}) {
    QuillPulseListener::TrackCustomEvent(event_name, category, action, label, value, std::move(on_sent));
  }
  static void TrackPageView(const std::string& label, std::optional<int> time_spent = {}) {
    QuillPulseListener::TrackPageView(label, time_spent);
  }
};

}  // namespace Quillon
