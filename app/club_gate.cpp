// The start screen's door leads into the club. Neither of the two floors knows the other; the program brings them together.

#include "game/core/club_gate.h"

#include "kit/club/subscription_root.h"

using namespace Quillon::Subscription;

AT_START(ProgramStart, [] {
  ClubGate::open.Answer(engine::Program(), [](const char* subPlacement) {
    SubscriptionRoot::Open(ContentTabType::None, SubscriptionButtonPlacement::none, subPlacement);
  });
  ClubGate::close.Answer(engine::Program(), [] {
    if (SubscriptionRoot::IsOpen()) SubscriptionRoot::Close();
  });
  ClubGate::setBackgroundOverlay.Answer(engine::Program(), [](bool on) { SubscriptionRoot::SetBackgroundOverlayEnabled(on); });
  SubscriptionRoot::PlayButtonClicked.Add(engine::Program(), [] { ClubGate::onPlayButtonClicked(); });
});
