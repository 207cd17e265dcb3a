#include <cstdio>

#include "fuzz.h"
#include "platform/system/files.h"

/// Calls `Fuzz` with each file of a folder, which is the only argument.
int main(int count, char** arguments) {
  if (count != 2) return 2;
  const std::string folder = arguments[1];
  const auto seeds = Pellix::Files::List(folder);
  Pellix::Expect(!seeds.empty(), "The folder holds no inputs");
  for (const auto& seed : seeds) {
    std::printf("%s\n", seed.Name.c_str());
    std::fflush(stdout);  // If an input crashes, the last line names it.
    Pellix::Fuzz(Pellix::Files::ReadAll(folder + "/" + seed.Name));
  }
}
