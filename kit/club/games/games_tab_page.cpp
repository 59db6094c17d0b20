/*
 * Empties a page, then calls its OnDispose listeners once: they are taken out before the call.
 */
#include "kit/club/games/games_tab_page.h"

namespace Quillon::Subscription::UI {

void GamesTabPage::Dispose() {
  Empty();
  const engine::Signal<> waiting = std::exchange(OnDispose, {});
  waiting();
}

void GamesTabPage::OnDisabled() {
  EnabledStateChaged();
  Dispose();
}

}  // namespace Quillon::Subscription::UI
