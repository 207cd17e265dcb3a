#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "content_server.h"
#include "platform/exception.h"

/// content_server FOLDER PORT
int main(int count, char** arguments) {
  if (count != 3) {
    std::fputs("usage: content_server FOLDER PORT\n", stderr);
    return 2;
  }
  // Blocked in all threads, so that only the wait below sees them.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  sigprocmask(SIG_BLOCK, &ends, nullptr);
  try {
    const Vantor::ContentServer server(arguments[1], std::atoi(arguments[2]));
    int signal = 0;
    sigwait(&ends, &signal);
  } catch (const Pellix::Exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
