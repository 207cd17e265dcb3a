#include <cstdio>
#include <exception>

#include "art/picture_cache.h"
#include "content_builder.h"
#include "platform/scenes/application.h"

/// content_builder SOURCE OUTPUT
int main(int count, char** arguments) {
  if (count != 3) {
    std::fputs("usage: content_builder SOURCE OUTPUT\n", stderr);
    return 2;
  }
  // What has been built is read as the game does it.
  const Pellix::Application application(
      {.ShippedFolder = arguments[2], .StoresPreferences = false});
  Vantor::Problems problems;
  try {
    Vantor::BuildContent(arguments[1], arguments[2], problems);
    Vantor::PictureCache::DropUnused();
  } catch (const std::exception& e) {
    problems.Add("content_builder", e.what());
  }
  for (const std::string& text : problems.GetTexts()) std::fprintf(stderr, "%s\n", text.c_str());
  return problems.IsEmpty() ? 0 : 1;
}
