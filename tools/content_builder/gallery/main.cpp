/*
 * Checks and draws the layouts that match NAME, or all without it, and lists their names. Problems
 * go to the error stream. The exit code is 0 without problems, 1 with some and 2 for a wrong
 * number of arguments.
 */
#include <cstdio>
#include <exception>

#include "core/utils/string_utils.h"
#include "gallery/gallery.h"

int main(int count, char** arguments) {
  if (count != 4 && count != 5) {
    std::fputs("usage: gallery SOURCE SHIPPED PICTURES [NAME]\n", stderr);
    return 2;
  }
  Vantor::Problems problems;
  try {
    const Vantor::Gallery gallery(arguments[1], arguments[2], &problems);
    const std::vector<std::string> names = gallery.FindLayouts(count == 5 ? arguments[4] : "");
    if (names.empty()) problems.Add("gallery", "there is no such layout");
    gallery.Draw(names, arguments[3]);
    std::printf("In %s: %s\n", arguments[3], Pellix::StringUtils::ListToString(names, " ").c_str());
  } catch (const std::exception& e) {
    // Problems gathered before the exception are still printed below.
    problems.Add("gallery", e.what());
  }
  for (const std::string& text : problems.GetTexts()) std::fprintf(stderr, "%s\n", text.c_str());
  return problems.IsEmpty() ? 0 : 1;
}
