#include "platform/bundles/bundle_manifest.h"

#include <algorithm>

#include "platform/bundles/bundle_file.h"

namespace Pellix::inline Platform {

/// Takes all up to the next separator off `rest`, and the separator too.
static std::string_view Take(std::string_view& rest, char separator) {
  const std::string_view piece = rest.substr(0, rest.find(separator));
  rest.remove_prefix(std::min(piece.size() + 1, rest.size()));
  return piece;
}

static bool IsFileName(std::string_view name) {
  return !name.empty() && name != ".." && name.find('/') == std::string_view::npos;
}

std::optional<BundleManifest> BundleManifest::Parse(std::string_view text) {
  BundleManifest manifest;
  while (!text.empty()) {
    std::string_view names = Take(text, '\n');
    Line line{std::string(Take(names, '\t')), {}};
    while (!names.empty()) line.Dependencies.emplace_back(Take(names, '\t'));
    if (!IsFileName(line.Bundle) || !std::ranges::all_of(line.Dependencies, IsFileName)) {
      return std::nullopt;
    }
    manifest.lines_.push_back(std::move(line));
  }
  return manifest;
}

void BundleManifest::Add(std::string_view name, const BundleFile& file) {
  const std::vector<std::string_view>& needed = file.GetDependencies();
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
