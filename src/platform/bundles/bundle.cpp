/*
 * Owns the bundles and makes objects of their entries on demand. ReadNow, Read and ReadAll lead to
 * Create, which fills an entry's slot once and from then on returns what is there. Make builds the
 * object and, for references, comes back through FindReferenced, which may cross into other open
 * bundles. Destroy moves a bundle to the closed list, and FinishFrame frees it once the scene
 * shows none of its assets.
 */
#include "platform/bundles/bundle.h"

#include <algorithm>

#include "platform/blueprints/asset_reader.h"
#include "platform/bundles/bundle_file.h"
#include "platform/rendering/texture.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/background.h"
#include "platform/system/console.h"
#include "platform/system/main_thread.h"
#include "platform/system/nesting.h"

namespace Pellix::inline Platform {

namespace {

// Open bundles are owned here, so that their users only need to pass handles around.
std::vector<std::unique_ptr<Bundle>> open_bundles;
// Closed bundles are kept while the scene shows any of their assets.
std::vector<std::unique_ptr<Bundle>> closed_bundles;

// Reading an object also reads those to which it refers, recursively. Chains in content have up to
// three objects.
constexpr int kMaxNestedReads = 32;
// Shared by all bundles, since a chain of references can lead from one to another.
int nested_reads = 0;

TextureShape GetTextureShape(AssetKind kind) {
  return kind == AssetKind::Cubemap     ? TextureShape::Cube
         : kind == AssetKind::Texture3D ? TextureShape::Volume
                                        : TextureShape::Flat;
}

}  // namespace

Ref<Bundle> Bundle::Open(std::shared_ptr<const BundleFile> file) {
  open_bundles.emplace_back(new Bundle(std::move(file)));
  return open_bundles.back().get();
}

Ref<Bundle> Bundle::OpenBytes(Bytes bytes, std::string_view source) {
  if (auto file = BundleFile::FromBytes(std::move(bytes))) return Open(std::move(file));
  Console::Write(ConsoleType::Warning, "Not a sound bundle: " + std::string(source));
  return nullptr;
}

// file_ is declared before slots_ and so is ready when its entries are counted.
Bundle::Bundle(std::shared_ptr<const BundleFile> file)
    : file_(std::move(file)), slots_(file_->GetEntries().size()) {}

void Bundle::FinishFrame() {
  std::erase_if(closed_bundles, [](const auto& bundle) { return !bundle->IsShown(); });
}

void Bundle::Stop() {
  open_bundles.clear();
  closed_bundles.clear();
}

Ref<EngineObject> Bundle::ReadNow(std::string_view name) {
  const std::optional<size_t> index = file_->Find(name);
  return index ? Create(*index) : nullptr;
}

Pending<Ref<EngineObject>> Bundle::Read(std::string_view name) {
  Pending<Ref<EngineObject>> reading;
  const std::optional<size_t> index = file_->Find(name);
  // self turns null when the bundle is destroyed, and the read then finishes with null.
  const auto finish = [reading, index, self = Ref(this)](const Picture* picture) {
    reading.FinishWith(index && self ? self->Create(*index, picture) : nullptr);
  };
  if (!index || slots_[*index].IsTried || !file_->GetEntries()[*index].IsPicture()) {
    // There is nothing to decode, but posting keeps even these reads from finishing within the
    // call.
    MainThread::Post([finish] { finish(nullptr); });
    return reading;
  }
  // The lambda keeps the file while its data is read, even if the bundle is destroyed.
  Background::Run([finish, file = file_, index] {
    // Stays at its default if decoding throws, but is still passed on as non-null, so that Make
    // doesn't decode again on the main thread.
    const auto picture = std::make_shared<Picture>();
    try {
      *picture = file->TakePicture(*index);
    } catch (...) {
      Console::WriteException(std::current_exception(), "a picture");
    }
    // Two pending reads of one texture may both decode it; the first to arrive fills the slot, and
    // the other's picture goes unused.
    MainThread::Post([finish, picture] { finish(picture.get()); });
  });
  return reading;
}

std::vector<Ref<EngineObject>> Bundle::ReadAll(AssetKind kind) {
  std::vector<Ref<EngineObject>> objects;
  for (size_t i = 0; i < slots_.size(); i++) {
    if (file_->GetEntries()[i].Kind != kind) continue;
    if (const Ref<EngineObject> object = Create(i)) objects.push_back(object);
  }
  return objects;
}

std::string_view Bundle::GetMainName() const {
  return slots_.empty() ? std::string_view() : file_->GetEntries()[0].Name;
}

std::vector<std::string_view> Bundle::GetNames() const {
  std::vector<std::string_view> names;
  for (const BundleFile::Entry& entry : file_->GetEntries()) names.push_back(entry.Name);
  return names;
}

void Bundle::Destroy() {
  EndLife();
  const auto self = std::ranges::find(open_bundles, this, &std::unique_ptr<Bundle>::get);
  if (self == open_bundles.end()) return;
  // Ownership moves before the erasure; otherwise erase would delete this bundle in the middle of
  // its own method.
  closed_bundles.push_back(std::move(*self));
  open_bundles.erase(self);
  // Freed now: the scene never shows texts, and only shows copies of blueprints.
  for (Slot& slot : slots_) {
    const Ref<EngineObject> object = slot.Object.get();
    if (As<SceneObject>(object) || As<TextAsset>(object)) slot.Object.reset();
  }
  // May free this very bundle, so no member may be used after it.
  FinishFrame();
}

bool Bundle::IsShown() const {
  return std::ranges::any_of(slots_, [](const Slot& slot) {
    const auto* asset = dynamic_cast<const Asset*>(slot.Object.get());
    return asset && asset->IsShown();
  });
}

Ref<EngineObject> Bundle::Create(size_t index, const Picture* picture) {
  Slot& slot = slots_[index];
  // Marks the slot before Make runs. If A refers to B and B to A, the inner request for A finds
  // the mark and gets null instead of recursing. An object that failed stays null and isn't tried
  // again.
  if (std::exchange(slot.IsTried, true)) return slot.Object.get();
  try {
    slot.Object = Make(index, picture);
  } catch (...) {
    // There may be too little memory. Callers can go on without the object.
    Console::WriteException(std::current_exception(), file_->GetEntries()[index].Name);
  }
  return slot.Object.get();
}

std::unique_ptr<EngineObject> Bundle::Make(size_t index, const Picture* picture) {
  const BundleFile::Entry& entry = file_->GetEntries()[index];
  const auto& [name, kind, data] = entry;
  if (kind == AssetKind::Bytes) return std::make_unique<TextAsset>(name, data, file_);
  if (entry.IsPicture()) {
    // Decoded here, on the calling thread, only if no picture was passed in, as with ReadNow and
    // ReadAll.
    const Picture own = picture ? Picture() : file_->TakePicture(index);
    return PixelTexture::FromPicture(name, GetTextureShape(kind), picture ? *picture : own);
  }
  return ReadAsset(kind, name, data,
                   [this](std::string_view other) { return FindReferenced(other); });
}

Ref<EngineObject> Bundle::FindReferenced(std::string_view name) {
  const Nesting nesting(nested_reads);
  if (nested_reads > kMaxNestedReads) return nullptr;
  // This bundle's own entry wins even if it turns out to be damaged; a namesake elsewhere isn't
  // tried then. Other bundles are searched in the order in which they were opened.
  if (file_->Find(name)) return ReadNow(name);
  for (const auto& bundle : open_bundles) {
    if (bundle->file_->Find(name)) return bundle->ReadNow(name);
  }
  return nullptr;
}

}  // namespace Pellix::inline Platform
