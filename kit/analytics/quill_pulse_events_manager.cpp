/*
 * Passes the game's events on to the analytics package and counts them. Each goes to the listeners
 * of onSending, then to TrackEvent, and then raises the counter.
 */
#include "kit/analytics/quill_pulse_events_manager.h"

#include "kit/analytics/quill_pulse.h"
#include "kit/core/saved_data.h"

static constexpr int kMostEventsPerSession = 450;

void QuillPulseEventsManager::SendCustomEvent(const std::string& eventName, const std::string& category, const std::string& subCategory,
                                              const std::string& statName, int value) {
  onSending({eventName, category, subCategory, statName, value});
  Quillon::QuillPulse::TrackEvent(eventName, category, subCategory, statName, value);
  CheckEventCounter();
}

void QuillPulseEventsManager::CheckEventCounter() {
  if (++sessionEventsCounter <= kMostEventsPerSession || sessionEventsHitMaximum) return;
  // Set before the call below, which comes back here through SendCustomEvent: the 451st event
  // causes one report, itself counted as the 452nd, and the flag stops a further one.
  sessionEventsHitMaximum = true;
  SendCustomEvent("Others", "Misc", "Events", "max_events_per_session_reached", static_cast<int>(Quillon::SavedData::total_play_time));
}
