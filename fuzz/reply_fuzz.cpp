/*
 * Plays the server to a `RequestQueue` and checks that it ends in exactly one defined state. Two
 * commands are queued, then each line of the input answers an open request while the clock moves
 * on. The listeners and callbacks abort on bad data or count successes, and the sum at the end is
 * judged.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "backend/args/account_args.h"
#include "backend/client/connection/desync_report.h"
#include "backend/records/server_messages.h"
#include "backend/results/login_results.h"
#include "fuzz.h"
#include "testing/test_queue.h"

// The input is the reply to a batch of two commands and, after each line break, the reply to the
// queue's next request. In the end the queue must have a request under way, or have reported an
// error or both successes.
void Pellix::Fuzz(ByteView input) {
  using namespace Corvane::Tarvo;
  RequestQueueSettings settings;
  settings.ExpectedStatus = {0, 8000};
  settings.KeepAliveListener = [](const std::string&) {};
  settings.SuccessListener = [](CommandCallResult& result) {
    try {
      Vantor::Tarvo::GetDesyncReport(result);
    } catch (const std::exception& e) {
      std::fprintf(stderr, "A report has thrown: %s\n", e.what());
      std::abort();
    }
  };
  TestQueue test(settings);
  RequestQueue& queue = *test.Queue;
  queue.SetPlayerId("id");
  queue.SetPlayerSecret("secret");
  const Subscription guild = queue.AddMessageObserver<GuildMessage>(
      "guild", [](const std::vector<GuildMessage>& messages, const MessageOrigin&) {
        for (const GuildMessage& message : messages) {
          if (!message.Message) std::abort();
        }
      });

  int successes = 0;
  const auto consume = [&](CommandCallResult& result) {
    // Comes before the count, so a result that can't be read as a login isn't a success.
    result.Consume<Vantor::TarvoShared::LoginResult>();
    successes++;
  };
  Vantor::TarvoShared::SeenArgs seen;
  seen.PlayerData = R"({"accountDetails":{"level":1},"charSelection":["a"],"spendMod":0})";
  queue.LazyCommand(CommandDescriptor().SetCommandName("player.login").SetCallback(consume));
  queue.CallCommand(CommandDescriptor()
                        .SetCommandName("player.markSeen")
                        .SetArgs(std::move(seen))
                        .SetCallback(consume));

  std::string_view rest = AsText(input);
  while (!rest.empty() && !test.Unanswered.empty()) {
    const std::string_view reply = rest.substr(0, rest.find('\n'));
    // Also removes the line break, if there is one: "ab\ncd" loses 3 characters, then the 2 that
    // are left.
    rest.remove_prefix(std::min(reply.size() + 1, rest.size()));
    test.Answer(std::string(reply));
    queue.AdvanceTime(std::chrono::seconds(2));
    queue.GetServerUtcNow();
  }
  // The comparison adds 1 only if both commands have succeeded. An error after both successes
  // makes 2, and a queue that has stalled makes 0; both abort.
  const size_t outcomes = test.Unanswered.size() + test.Errors.size() + (successes == 2);
  // The second condition catches a callback that runs too often while another request is open.
  if (outcomes == 1 && successes <= 2) return;
  std::fprintf(stderr, "%zu requests, %zu errors, %d successes\n", test.Unanswered.size(),
               test.Errors.size(), successes);
  std::abort();
}
