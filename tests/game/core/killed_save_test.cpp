// Phones end programs without asking.

#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "game/core/save/data_manager.h"
#include "game/core/save/player.h"
#include "support/world.h"

class KilledSave : public engine::World {};

TEST_F(KilledSave, LeavesEachRecordWholeOldOrNew) {
  engine::Files::SetFolders(folder / "data", folder / "content");
  // Larger from time to time, so that a torn file would show. Only children save: workers aren't there any more after a fork.
  const auto save = [](int money) {
    Player player;
    player.money = money;
    for (int i = 0; i < money % 2000; ++i) player.purchasedItems.push_back("item" + std::to_string(i));
    DataManager::SaveData("player_data", player);
    DataManager::SaveData("other_data", player);
  };
  int newest = 0;
  for (int round = 0; round < 12; ++round) {
    int saved[2];
    ASSERT_EQ(pipe(saved), 0);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0)
      for (int money = newest + 1;; money += 331) {
        save(money);
        DataManager::WaitUntilWritten();
        if (write(saved[1], "!", 1) != 1) _exit(1);
      }
    close(saved[1]);
    char through;
    for (int saves = 0; saves <= round % 3; ++saves)  // however slow the disk is
      EXPECT_EQ(read(saved[0], &through, 1), 1) << "saving ended by itself";
    std::this_thread::sleep_for(std::chrono::microseconds(round * 900));  // to be cut off anywhere in a save
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    close(saved[0]);

    for (const char* key : {"player_data", "other_data"}) {
      const auto player = DataManager::LoadData<Player>(key);
      ASSERT_TRUE(player) << key << " is lost";
      EXPECT_EQ(static_cast<int>(player->purchasedItems.size()), player->money % 2000);
      EXPECT_GE(player->money, newest) << "an older state came back";
    }
    newest = DataManager::LoadData<Player>("player_data")->money;
    const int other = DataManager::LoadData<Player>("other_data")->money;
    newest = std::min(newest, other);
  }
  EXPECT_GT(newest, 331) << "no save ever came through";
  EXPECT_TRUE(problems.empty()) << problems.front();
}
