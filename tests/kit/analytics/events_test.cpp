/*
 * Sends more than 450 events in one run and checks that a single notice of it goes through the
 * same onSending listener.
 */
#include "kit/analytics/quill_pulse_events_manager.h"

#include <gtest/gtest.h>

#include "kit/core/saved_data.h"

TEST(GameEvents, ARunWithVeryManyEventsSaysSoOnce) {
  std::vector<std::string> sent;
  QuillPulseEventsManager::onSending.Add(engine::Program(), [&](const QuillPulseEventsManager::Event& event) {
    sent.push_back(event.statName + std::to_string(event.value));
  });
  // The notice carries this cut to 12.
  Quillon::SavedData::total_play_time = 12.9;
  for (int i = 0; i < 450; ++i) QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Pets", "x", -1);
  EXPECT_EQ(sent.size(), 450u);
  for (int i = 0; i < 3; ++i) QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Pets", "y", i);
  // 450 and 3 events and one notice, which follows the 451st event.
  ASSERT_EQ(sent.size(), 454u);
  EXPECT_EQ(std::vector(sent.begin() + 450, sent.end()), (std::vector<std::string>{"y0", "max_events_per_session_reached12", "y1", "y2"}));
  // The listener refers to the local list and must not outlive it.
  QuillPulseEventsManager::onSending.Clear();
}
