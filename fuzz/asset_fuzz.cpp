#include "fuzz.h"
#include "live_asset.h"
#include "platform/blueprints/asset_reader.h"

/// Reads one object of a bundle; the first byte is its kind. Unlike a whole bundle, the input has
/// no index, so it stays valid if its length changes.
void Pellix::Fuzz(ByteView input) {
  Application& application = GetApplication();
  if (input.empty()) return;
  const auto kind = static_cast<AssetKind>(input[0]);
  const std::unique_ptr<EngineObject> asset =
      ReadAsset(kind, "asset", input.subspan(1), [](std::string_view) { return nullptr; });
  LetLive(asset.get(), application);
}
