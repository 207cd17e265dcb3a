/*
 * Opens each built bundle that names a source and reads its objects, turning every console message
 * this causes into a problem of that source. The dependencies come first: they are looked up by
 * path among the built bundles and held open in a map, which is emptied at the end. Every bundle
 * passes through a copy in memory.
 */
#include "bundle_checks.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "art/sprite_builder.h"
#include "assets/content_loading_utils.h"
#include "platform/bundles/bundle.h"
#include "platform/bundles/bundle_file.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/rendering/picture.h"
#include "platform/system/console.h"

namespace Vantor {

namespace {

using OpenBundles = std::map<std::string, Pellix::Ref<Pellix::Bundle>, std::less<>>;

/// Opens a bundle with an empty texture for its sprites, since decoding the real one takes long.
Pellix::Ref<Pellix::Bundle> Open(const Pellix::BundleFile& file, std::string_view name) {
  Pellix::BundleWriter lighter;
  for (const auto& [object, kind, data] : file.GetEntries()) {
    const bool is_sheet = object == SpriteSheet::TEXTURE_NAME;
    // Keeps the entry's name and kind, so the sheet is still found, only as a picture of one
    // pixel.
    lighter.Add(
        object,
        is_sheet ? Pellix::Picture{1, 1, {{}}}.ToPng() : Pellix::Bytes(data.begin(), data.end()),
        kind);
  }
  return Pellix::Bundle::OpenBytes(lighter.Write(), name);
}

void OpenNeeded(const BuiltBundle& user, const Pellix::BundleFile& file,
                std::span<const BuiltBundle> bundles, OpenBundles& open, Problems& problems) {
  for (const std::string_view name : file.GetDependencies()) {
    // Shipped bundles are listed under the bare name, others under their path in the persistent
    // assets.
    const std::string path =
        user.IsShipped ? std::string(name) : ContentLoadingUtils::GetPersistentAssetsPath(name);
    const auto found = std::ranges::find(bundles, path, &BuiltBundle::Path);
    if (found == bundles.end()) {
      problems.Add(user.Source, "it needs " + std::string(name) + ", which is not built");
    } else if (!open.contains(name)) {
      open.emplace(name, Open(*Pellix::BundleFile::FromBytes(found->Content), name));
    }
  }
}

void CloseAll(OpenBundles& bundles) {
  // The map is emptied before the loop, so it never holds a destroyed bundle.
  for (const auto& [name, bundle] : std::exchange(bundles, {})) bundle->Destroy();
}

}  // namespace

void CheckBundles(std::span<const BuiltBundle> bundles, Problems& problems) {
  // The open dependencies. They stay open from one shipped bundle to the next, since these share
  // many.
  OpenBundles needed;
  for (const BuiltBundle& built : bundles) {
    // A bundle without a source is not read itself, but still counts as built when another needs
    // it.
    if (built.Source.empty()) continue;
    // The map is keyed by name, and this bundle resolves the same names to other paths.
    if (!built.IsShipped) CloseAll(needed);
    const auto file = Pellix::BundleFile::FromBytes(built.Content);
    OpenNeeded(built, *file, bundles, needed, problems);
    // Subscribed only now, so messages from opening the dependencies are not blamed on this
    // bundle.
    const auto console = Pellix::Console::Subscribe(
        [&](const std::string& message, const std::string&, Pellix::ConsoleType) {
          problems.Add(built.Source, message);
        });
    const Pellix::Ref<Pellix::Bundle> bundle = Open(*file, built.Source);
    for (const std::string_view object : bundle->GetNames()) bundle->ReadNow(object);
    bundle->Destroy();
  }
  CloseAll(needed);
}

}  // namespace Vantor
