/*
 * Runs a content server from the command line until SIGINT or SIGTERM arrives. The exit code is 2
 * for wrong arguments, 1 if an exception such as that for an occupied port is caught, and 0 after
 * a signal.
 */
#include <csignal>
#include <cstdio>
#include <optional>

#include "content_server.h"
#include "platform/math/numbers.h"
#include "platform/system/exception.h"

namespace {

using Vantor::ContentFault;

constexpr const char* kUsage =
    "usage: content_server FOLDER [PORT [FAULT [TEXT]]]\n"
    "Serves the folder and prints its address once it listens.\n"
    "  PORT   0, the default, takes a free one\n"
    "  FAULT  NotFound, ServerError, Slow, CutOff, Stall or WrongSize\n"
    "  TEXT   only paths that contain it have the fault\n";

}  // namespace

int main(int count, char** arguments) {
  int32_t port = 0;
  const bool has_port = count < 3 || (Pellix::Numbers::ParseInt32(arguments[2], port) ==
                                          Pellix::Numbers::ParseResult::Ok &&
                                      port >= 0 && port <= 65535);
  // Empty for an unknown name, which leads to the usage text.
  const std::optional<ContentFault> fault =
      Pellix::EnumTable<ContentFault>::Find(count > 3 ? arguments[3] : "None");
  if (count < 2 || count > 5 || !has_port || !fault) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  // Blocks the signals that end the program, so that only `sigwait` below receives them. New
  // threads inherit this.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  sigprocmask(SIG_BLOCK, &ends, nullptr);
  try {
    Vantor::ContentServer server(arguments[1], port);
    // Set before the address is printed, so that a client that waits for the address meets the
    // fault from its first request.
    server.SetFault(*fault, Vantor::ContentServer::ALWAYS, count > 4 ? arguments[4] : "");
    std::puts(server.GetAddress().c_str());
    // Output to a pipe is buffered, and its reader would otherwise wait for the address while this
    // program sleeps in `sigwait`.
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ends, &signal);
  } catch (const Pellix::Exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
