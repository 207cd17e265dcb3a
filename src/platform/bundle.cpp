/*
 * Opens files or received bytes as bundles, finds objects in them by name and creates each one
 * when it is first read. IsSound checks the header and the index before Keep adds a bundle to
 * open_bundles, while an object's own data is hashed only on reading. Create fills the object's
 * slot in assets_ and can be entered again through FindForOthers when one object names another.
 * Background work posts its result to the main thread before it touches these lists. Destroy moves
 * a bundle to closed_bundles, where it stays for as long as the scene shows something of it.
 */
#include "platform/bundle.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <xxhash.h>

#include <algorithm>
#include <cstring>

#include "platform/background.h"
#include "platform/blueprints/asset_reader.h"
#include "platform/bundle_format.h"
#include "platform/console.h"
#include "platform/main_thread.h"
#include "platform/rendering/texture.h"
#include "platform/scene_object.h"

namespace Pellix::inline Platform {

namespace {

// Open bundles belong to the layer, so that handles alone can pass between their users.
std::vector<std::unique_ptr<Bundle>> open_bundles;
// Of which the scene still shows something.
std::vector<std::unique_ptr<Bundle>> closed_bundles;

// Copies the value out, because an offset in the file need not be aligned for T. The caller must
// have checked that the value lies within the bytes.
template <class T>
T ReadAt(ByteView bytes, size_t offset) {
  T value;
  std::memcpy(&value, bytes.data() + offset, sizeof value);
  return value;
}

BundleEntry ReadEntry(ByteView bytes, size_t index) {
  return ReadAt<BundleEntry>(bytes, sizeof(BundleHeader) + index * sizeof(BundleEntry));
}

bool IsDataSound(ByteView data, uint64_t hash) {
  return XXH3_64bits(data.data(), data.size()) == hash;
}

void ReportDamage(std::string_view name) {
  Console::Write(ConsoleType::Warning, "Damaged in its bundle: " + std::string(name));
}

}  // namespace

/// A mapped file, or bytes of our own.
struct Bundle::Memory {
  // A view into Owned or of the mapping, which is why a Memory cannot be copied.
  ByteView Content;
  Bytes Owned;
  void* Mapping = nullptr;

  Memory() = default;
  Memory(const Memory&) = delete;
  Memory& operator=(const Memory&) = delete;
  ~Memory() {
    if (Mapping) munmap(Mapping, Content.size());
  }

  static std::shared_ptr<const Memory> Own(Bytes bytes) {
    auto memory = std::make_shared<Memory>();
    memory->Owned = std::move(bytes);
    // Set only after the bytes have moved to their final place, since the view points at them.
    memory->Content = memory->Owned;
    return memory;
  }

  /// Null if the file cannot be read.
  static std::shared_ptr<const Memory> Map(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return nullptr;
    struct stat status {};
    auto memory = std::make_shared<Memory>();
    // An empty file cannot be mapped. Then, as after a failed mapping, Content stays empty and
    // IsSound refuses it.
    if (fstat(file, &status) == 0 && status.st_size > 0) {
      const auto size = static_cast<size_t>(status.st_size);
      void* mapping = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
      if (mapping != MAP_FAILED) {
        memory->Mapping = mapping;
        memory->Content = {static_cast<const uint8_t*>(mapping), size};
      }
    }
    // A mapping remains valid after its file is closed.
    close(file);
    return memory;
  }
};

Pending<Ref<Bundle>> Bundle::OpenFile(const std::string& path) {
  Pending<Ref<Bundle>> opening;
  Background::Run([opening, path] {
    std::shared_ptr<const Memory> memory = Memory::Map(path);
    if (!memory || !IsSound(memory->Content)) {
      Console::Write(ConsoleType::Warning,
                     (memory ? "Not a sound bundle: " : "Cannot read the bundle ") + path);
      memory = nullptr;
    }
    // Keep changes open_bundles, so it has to wait for the main thread.
    MainThread::Post([opening, memory] {
      if (memory) {
        opening.FinishWith(Keep(memory));
      } else {
        opening.Finish(false);
      }
    });
  });
  return opening;
}

Ref<Bundle> Bundle::OpenBytes(Bytes bytes, std::string_view source) {
  if (IsSound(bytes)) return Keep(Memory::Own(std::move(bytes)));
  Console::Write(ConsoleType::Warning, "Not a sound bundle: " + std::string(source));
  return nullptr;
}

bool Bundle::IsSound(ByteView bytes) {
  if (bytes.size() < sizeof(BundleHeader)) return false;
  const auto header = ReadAt<BundleHeader>(bytes, 0);
  const size_t rest = bytes.size() - sizeof header;
  // Dividing the rest, instead of multiplying the count, avoids an overflow with a huge
  // EntryCount.
  if (header.Signature != BundleHeader::SIGNATURE || header.Version != BundleHeader::VERSION ||
      header.FileSize != bytes.size() || header.EntryCount > rest / sizeof(BundleEntry)) {
    return false;
  }
  const size_t entries_size = header.EntryCount * sizeof(BundleEntry);
  if (header.NamesSize > rest - entries_size ||
      !IsDataSound(bytes.subspan(sizeof header, entries_size + header.NamesSize),
                   header.IndexHash)) {
    return false;
  }
  for (size_t i = 0; i < header.EntryCount; i++) {
    const BundleEntry entry = ReadEntry(bytes, i);
    // The offset is checked first so that the subtraction cannot wrap. In 100 bytes, offset 90
    // with length 20 fails because only 10 remain. Later reads rely on these ranges without
    // checking them again.
    if (entry.Offset > bytes.size() || entry.Length > bytes.size() - entry.Offset ||
        entry.NameOffset > header.NamesSize ||
        entry.NameLength > header.NamesSize - entry.NameOffset) {
      return false;
    }
  }
  return true;
}

Bundle::Bundle(std::shared_ptr<const Memory> memory) : memory_(std::move(memory)) {
  assets_.resize(ReadAt<BundleHeader>(memory_->Content, 0).EntryCount);
}

Ref<Bundle> Bundle::Keep(std::shared_ptr<const Memory> memory) {
  // The constructor is private, so make_unique cannot call it.
  open_bundles.emplace_back(new Bundle(std::move(memory)));
  return open_bundles.back().get();
}

void Bundle::FinishFrame() {
  std::erase_if(closed_bundles, [](const auto& bundle) { return !bundle->IsShown(); });
}

void Bundle::Stop() {
  open_bundles.clear();
  closed_bundles.clear();
}

Ref<EngineObject> Bundle::ReadNow(std::string_view name) {
  const int index = Find(name);
  if (index < 0) return nullptr;
  // The hash is needed only before the object is first created; after that the data isn't read
  // again here.
  if (!assets_[index] && !IsDataSound(GetData(GetEntry(index)), GetEntry(index).Hash)) {
    ReportDamage(name);
    return nullptr;
  }
  return Create(index);
}

Pending<Ref<EngineObject>> Bundle::Read(std::string_view name) {
  Pending<Ref<EngineObject>> reading;
  const int index = Find(name);
  const BundleEntry entry = index < 0 ? BundleEntry{} : GetEntry(index);
  const ByteView data = index < 0 ? ByteView() : GetData(entry);
  // The memory is kept for as long as the data is looked at, whatever becomes of the bundle.
  Background::Run([=, self = Ref(this), memory = memory_, text = std::string(name)] {
    const bool is_sound = index >= 0 && IsDataSound(data, entry.Hash);
    if (index >= 0 && !is_sound) ReportDamage(text);
    const bool is_texture = is_sound && entry.Kind == static_cast<int32_t>(AssetKind::Texture);
    // Decoding a picture is slow, so it is done here and not in Create. The other kinds get an
    // empty picture, which Create ignores.
    const auto picture = std::make_shared<Picture>(is_texture ? Picture::FromPng(data) : Picture());
    MainThread::Post([=] {
      // The bundle may have been destroyed in the meantime, so the handle is tested on the main
      // thread just before its use.
      reading.FinishWith(is_sound && self ? self->Create(index, picture.get()) : nullptr);
    });
  });
  return reading;
}

std::string_view Bundle::GetMainName() const {
  return assets_.empty() ? std::string_view() : GetName(GetEntry(0));
}

std::vector<std::string_view> Bundle::GetNames() const {
  std::vector<std::string_view> names;
  for (size_t i = 0; i < assets_.size(); i++) {
    names.push_back(GetName(GetEntry(static_cast<int>(i))));
  }
  return names;
}

void Bundle::Destroy() {
  EndLife();
  const auto self = std::ranges::find(open_bundles, this, &std::unique_ptr<Bundle>::get);
  // A bundle that is already closed is no longer in the list, so a second call ends here.
  if (self == open_bundles.end()) return;
  // Ownership passes on before the entry is erased; otherwise this object would be deleted in the
  // middle of its own method.
  closed_bundles.push_back(std::move(*self));
  open_bundles.erase(self);
  // Only copies count: blueprints and texts are never shown themselves.
  for (auto& asset : assets_) {
    if (As<SceneObject>(Ref(asset.get())) || As<TextAsset>(Ref(asset.get()))) asset.reset();
  }
  // May delete this bundle if nothing of it is shown, so no member may be used afterwards.
  FinishFrame();
}

bool Bundle::IsShown() const {
  return std::ranges::any_of(assets_, [](const std::unique_ptr<EngineObject>& object) {
    const auto* asset = dynamic_cast<const Asset*>(object.get());
    return asset && asset->IsShown();
  });
}

// Finds the first entry whose name isn't less than `name`, which requires the index to be sorted
// by name. Among "box", "crate" and "wood", a search for "lid" ends at 2; "wood" differs, so the
// result is -1.
int Bundle::Find(std::string_view name) const {
  int low = 0;
  int high = static_cast<int>(assets_.size());
  while (low < high) {
    const int middle = (low + high) / 2;
    if (GetName(GetEntry(middle)) < name) {
      low = middle + 1;
    } else {
      high = middle;
    }
  }
  const bool is_found = low < static_cast<int>(assets_.size()) && GetName(GetEntry(low)) == name;
  return is_found ? low : -1;
}

BundleEntry Bundle::GetEntry(int index) const {
  return ReadEntry(memory_->Content, static_cast<size_t>(index));
}

std::string_view Bundle::GetName(const BundleEntry& entry) const {
  // The names follow the last entry, and assets_ has one slot for each entry.
  const size_t names = sizeof(BundleHeader) + assets_.size() * sizeof(BundleEntry);
  return AsText(memory_->Content.subspan(names + entry.NameOffset, entry.NameLength));
}

ByteView Bundle::GetData(const BundleEntry& entry) const {
  return memory_->Content.subspan(entry.Offset, entry.Length);
}

Ref<EngineObject> Bundle::Create(int index, const Picture* picture) {
  // The reference survives nested calls, because assets_ keeps its size after the constructor.
  std::unique_ptr<EngineObject>& asset = assets_[index];
  // If A names B and B names A, reading A creates B, which asks for A again. A's slot is still
  // empty, so B gets null for it and the circle ends.
  if (asset || std::ranges::count(being_read_, index) > 0) return asset.get();
  const BundleEntry entry = GetEntry(index);
  const std::string_view name = GetName(entry);
  const ByteView data = GetData(entry);
  const auto kind = static_cast<AssetKind>(entry.Kind);
  if (kind == AssetKind::Bytes) {
    // The data is a view into the bundle's memory, so the memory is passed along with it.
    asset = std::make_unique<TextAsset>(name, data, memory_);
  } else if (kind == AssetKind::Texture) {
    asset = Texture2D::FromPicture(name, picture ? *picture : Picture::FromPng(data));
  } else {
    being_read_.push_back(index);
    asset = ReadAsset(kind, name, data,
                      [this](std::string_view other) { return FindForOthers(other); });
    being_read_.pop_back();
  }
  return asset.get();
}

Ref<EngineObject> Bundle::FindForOthers(std::string_view name) {
  // The bundle's own object comes first, even if another bundle has the same name. If its data is
  // damaged, the result is null and no other bundle is searched.
  if (Find(name) >= 0) return ReadNow(name);
  for (const auto& bundle : open_bundles) {
    if (bundle->Find(name) >= 0) return bundle->ReadNow(name);
  }
  return nullptr;
}

}  // namespace Pellix::inline Platform
