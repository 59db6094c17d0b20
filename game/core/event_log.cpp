// Every event that the game reports to analytics also stands in the game's log.

#include "game/core/log.h"
#include "kit/analytics/quill_pulse_events_manager.h"

[[maybe_unused]] static const auto listening =
    QuillPulseEventsManager::onSending.Add(engine::Program(), [](const QuillPulseEventsManager::Event& event) {
      using Colors::red;
      Log::MessageFormat(LogArea::QuillPulseEvents, "Sending {0} event in {1} category, {2} sub category with a stat {3} value of {4}.",
                         event.eventName, red, event.category, red, event.subCategory, red, event.statName, red, event.value, red);
    });
