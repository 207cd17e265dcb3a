#include "fuzz.h"
#include "live_asset.h"
#include "platform/bundles/bundle.h"
#include "platform/bundles/bundle_file.h"
#include "platform/bundles/bundle_format.h"
#include "platform/bundles/bundle_manifest.h"

/// Opens a bundle and reads all its objects. Its checksums are corrected first, as an attacker
/// would do; otherwise hardly any changed input would get beyond them.
void Pellix::Fuzz(ByteView input) {
  Application& application = GetApplication();
  BundleFormat::IsSound(input);
  Bytes sealed(input.begin(), input.end());
  BundleFormat::Seal(sealed);
  const auto file = BundleFile::FromBytes(std::move(sealed));
  if (!file) return;
  const Ref<Bundle> bundle = Bundle::Open(file);
  for (const std::string_view name : bundle->GetNames()) {
    const Ref<EngineObject> asset = bundle->ReadNow(name);
    if (const auto text = As<TextAsset>(asset)) BundleManifest::Parse(text->GetText());
    if (asset) LetLive(asset, application);
  }
  Destroy(bundle);
  application.Step();
}
