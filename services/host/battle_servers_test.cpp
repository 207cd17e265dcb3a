/*
 * Tests the start, supervision and end of battle server processes, with shell scripts in their
 * place. `Start` writes a script and creates the `BattleServers` that runs it. The callback
 * records in `Ended` how each room's process ended, and `Await` polls this map. `Mutex` guards the
 * map because the callback runs on the watching thread.
 */
#include "services/host/battle_servers.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <map>
#include <thread>

#include "platform/system/clock.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

/// Uses shell scripts instead of real battle servers.
struct BattleServersTest : testing::Test {
  BattleServers& Start(const std::string& script, int max_seconds = 100) {
    const std::string program = Folder.GetPath() + "/program";
    Files::WriteAll(program, AsBytes("#!/bin/sh\n" + script));
    chmod(program.c_str(), 0700);
    // `emplace` first destroys the previous object, which ends its processes and forgets its
    // pause.
    return Servers.emplace(BattleServersOptions{.Program = program,
                                                .Folder = Folder.GetPath(),
                                                .SecretsFile = "secrets",
                                                .Arguments = {"TarvoServer=here"},
                                                .MaxSeconds = max_seconds},
                           [this](const std::string& room, const std::string& how) {
                             const std::lock_guard lock(Mutex);
                             Ended[room] = how;
                           });
  }
  std::string Await(const std::string& room) {
    // Gives up after 5 minutes, so that a missing report fails the test instead of blocking it.
    for (const Stopwatch watch; watch.GetMilliseconds() < 300'000; std::this_thread::yield()) {
      const std::lock_guard lock(Mutex);
      if (Ended.contains(room)) return Ended[room];
    }
    return "nothing";
  }
  std::string GetOutput(int slot) const {
    return std::string(
        AsText(Files::ReadAll(Folder.GetPath() + "/" + std::to_string(slot) + "/output")));
  }

  TemporaryFolder Folder;
  std::mutex Mutex;
  std::map<std::string, std::string> Ended;
  // Declared last and so destroyed first: its thread uses the other members until it has been
  // joined.
  std::optional<BattleServers> Servers;
};

TEST_F(BattleServersTest, ProcessesGetArgumentsAndEnvironmentButNoOpenFiles) {
  constexpr int kOwnFile = 200;
  ASSERT_EQ(dup2(STDOUT_FILENO, kOwnFile), kOwnFile);
  // Code 13 means that file 200 is not open in the new process. If it were inherited, the script
  // would end with code 0.
  EXPECT_TRUE(Start("echo $VANTOR_SECRETS $*; [ -e /proc/$$/fd/200 ] || exit 13")
                  .Start({.Room = "r1", .MapId = "quay", .IsBotMatch = true, .BotLevel = 2}));
  EXPECT_EQ(Await("r1"), "ended with code 13");
  close(kOwnFile);
  EXPECT_EQ(GetOutput(1), "secrets --server --data " + Folder.GetPath() +
                              "/1 HeadlessServerRoom=r1 HeadlessServerPlayers=2 ArenaMapId=quay "
                              "IsBotMatch=true BotLevel=2 TarvoServer=here\n");
}

TEST_F(BattleServersTest, ReportsExitCodesEvenIfSigchldWasIgnored) {
  // Must precede `Start`, because the constructor restores the default. While the signal is
  // ignored, `waitpid` reports no exit code.
  std::signal(SIGCHLD, SIG_IGN);
  Start("exit 4").Start({.Room = "one"});
  EXPECT_EQ(Await("one"), "ended with code 4");
}

TEST_F(BattleServersTest, StartsNoMoreServersForAWhileAfterAFailedStart) {
  Start("exec sleep 100");
  // Without the permission to execute it, the program can't be spawned. The pause is set before
  // the attempt, so it remains when `Start` throws.
  chmod((Folder.GetPath() + "/program").c_str(), 0);
  EXPECT_TRUE(Servers->HasRoom());
  EXPECT_THROW(Servers->Start({.Room = "one"}), Exception);
  EXPECT_FALSE(Servers->HasRoom());
  // After the codes 3 and 12, the next server would probably fail. Code 4 depends on the match.
  for (const auto& [code, is_usable] :
       {std::pair(3, false), std::pair(12, false), std::pair(4, true)}) {
    Start(Format("exit {0}", code)).Start({.Room = std::to_string(code)});
    // The pause is set before the callback is called, so it is already in force when this returns.
    Await(std::to_string(code));
    EXPECT_EQ(Servers->Start({.Room = "found before"}), is_usable) << code;
    EXPECT_EQ(Servers->HasRoom(), is_usable) << code;
  }
}

TEST_F(BattleServersTest, AllProcessesAreKilledWhenTheServicesEnd) {
  // `exec` replaces the shell, so that the signal reaches `sleep` itself.
  Start("exec sleep 100");
  EXPECT_TRUE(Servers->Start({.Room = "one"}));
  EXPECT_TRUE(Servers->Start({.Room = "two"}));
  // Sends SIGTERM, which is signal 15, and joins the watching thread. `Ended` is then complete and
  // can be read without the lock.
  Servers.reset();
  EXPECT_EQ(Ended.at("one"), "been killed by signal 15");
  EXPECT_EQ(Ended.at("two"), "been killed by signal 15");

  // With 0 seconds allowed, the time is up at once, and the next check sends SIGKILL, which is
  // signal 9.
  Start("exec sleep 100", 0);
  EXPECT_TRUE(Servers->Start({.Room = "endless"}));
  EXPECT_EQ(Await("endless"), "been killed by signal 9");
}

}  // namespace
}  // namespace Vantor
