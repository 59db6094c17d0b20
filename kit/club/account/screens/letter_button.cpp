/*
 * Shows the button only where ClubHost reports a service of our own, and opens the newest letter
 * as a file outside the game.
 */
#include "kit/club/account/screens/letter_button.h"

#include "kit/club/club_host.h"
#include "kit/club/links/links.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(LetterButton).Operation("Open", &LetterButton::Open);

void LetterButton::OnCreated() { object().SetActive(ClubHost::IsOurOwn()); }

void LetterButton::Open() {
  const std::filesystem::path letter = ClubHost::NewestLetterTo(address);
  // An empty path means there is no letter, and the click does nothing.
  if (!letter.empty()) LinkOpener::OpenOutside("file://" + letter.string());
}

}  // namespace Quillon::Subscription::UI
