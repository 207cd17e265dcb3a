/*
 * Converts the list of bundles and their dependencies to text and back. `Parse` takes names from a
 * line until it is used up, and one bad name rejects the whole text.
 */
#include "platform/bundles/bundle_manifest.h"

#include <algorithm>

#include "platform/bundles/bundle_file.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

static bool IsFileName(std::string_view name) {
  return !name.empty() && name != ".." && name.find('/') == std::string_view::npos;
}

std::optional<BundleManifest> BundleManifest::Parse(std::string_view text) {
  BundleManifest manifest;
  while (!text.empty()) {
    std::string_view names = Text::TakeUpTo(text, '\n');
    // From "hero", "bones" and "colors", separated by tabs, the first becomes the bundle and the
    // others its dependencies.
    Line line{std::string(Text::TakeUpTo(names, '\t')), {}};
    while (!names.empty()) line.Dependencies.emplace_back(Text::TakeUpTo(names, '\t'));
    if (!IsFileName(line.Bundle) || !std::ranges::all_of(line.Dependencies, IsFileName)) {
      return std::nullopt;
    }
    manifest.lines_.push_back(std::move(line));
  }
  return manifest;
}

void BundleManifest::Add(std::string_view name, const BundleFile& file) {
  const std::vector<std::string_view>& needed = file.GetDependencies();
  // Copies the names, since the views end with `file`.
  lines_.push_back({std::string(name), {needed.begin(), needed.end()}});
}

std::string BundleManifest::Write() const {
  std::string text;
  for (const Line& line : lines_) {
    text += line.Bundle;
    for (const std::string& needed : line.Dependencies) text += "\t" + needed;
    text += "\n";
  }
  return text;
}

}  // namespace Pellix::inline Platform
