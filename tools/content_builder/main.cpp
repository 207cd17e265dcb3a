/*
 * Builds a content folder into an output folder, or lists the nodes with `--nodes`. Problems go to
 * the error stream, and the exit code is 0 without them, 1 with some and 2 for wrong arguments.
 */
#include <cstdio>
#include <exception>
#include <string_view>

#include "art/art_cache.h"
#include "content_builder.h"
#include "node_catalog.h"
#include "platform/scenes/application.h"

int main(int count, char** arguments) {
  if (count == 2 && std::string_view(arguments[1]) == "--nodes") {
    std::fputs(Vantor::ListNodes().c_str(), stdout);
    return 0;
  }
  if (count != 3) {
    std::fputs("usage: content_builder SOURCE OUTPUT\n       content_builder --nodes\n", stderr);
    return 2;
  }
  // The checks read the built files as the game does, which needs an application.
  const Pellix::Application application(
      {.ShippedFolder = arguments[2], .StoresPreferences = false});
  Vantor::Problems problems;
  try {
    Vantor::BuildContent(arguments[1], arguments[2], problems);
    // Skipped if the build throws, but not if it merely records problems.
    Vantor::ArtCache::DropUnused();
  } catch (const std::exception& e) {
    problems.Add("content_builder", e.what());
  }
  for (const std::string& text : problems.GetTexts()) std::fprintf(stderr, "%s\n", text.c_str());
  return problems.IsEmpty() ? 0 : 1;
}
