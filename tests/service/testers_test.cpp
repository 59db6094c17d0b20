/*
 * Checks when a tester's login is held back: four wrong passwords do no harm, twenty more shut out
 * even the right one.
 */
#include "service/accounts/secrets.h"
#include "service/snapshots/snapshots.h"
#include "support/session.h"

TEST(Testers, WaitAfterWrongPasswordsAsParentsDo) {
  service::accounts::SlowHash::cost = 6;
  const TemporaryFolder data("testers");
  service::snapshots::Snapshots snapshots(data);
  snapshots.SetTester("mia", "secret");
  for (int i = 0; i < 4; ++i) EXPECT_FALSE(snapshots.LogIn("mia", "wrong"));
  EXPECT_TRUE(snapshots.LogIn("mia", "secret")) << "who mistypes a few times is let in";
  for (int i = 0; i < 20; ++i) snapshots.LogIn("mia", "wrong");
  EXPECT_FALSE(snapshots.LogIn("mia", "secret"));
  // Setting a new password ends the wait too, so the login right after it succeeds.
  snapshots.SetTester("mia", "new secret");
  EXPECT_TRUE(snapshots.LogIn("mia", "new secret"));
}
