#include "assets/file_manifest.h"

#include <array>

#include "core/logging/debug.h"
#include "platform/crypto.h"
#include "platform/exception.h"
#include "platform/numbers.h"
#include "platform/text.h"

namespace Pellix {

namespace {

class ManifestError : public Exception {
 public:
  using Exception::Exception;
};

}  // namespace

/// Reads `"paths":{"PATH":{"crc":"9A0B1C2D","version":1,"size":123}, …}` out of a JSON text. The
/// names of the three values are free, their order is not. What stands around the paths is ignored.
class JsonManifestReader {
 public:
  JsonManifestReader(std::string_view text, FileManifest& manifest)
      : rest_(text), manifest_(manifest) {}

  void Read() {
    constexpr std::string_view kPaths = "\"paths\":{";
    const size_t begin = rest_.find(kPaths);
    if (begin == std::string_view::npos) throw ManifestError("it names no paths");
    rest_.remove_prefix(begin + kPaths.size());
    while (!TakeIf('}')) {
      ReadFile();
      TakeIf(',');
    }
  }

 private:
  void ReadFile() {
    FileManifest::File file;
    file.Path = TakeText();
    Take(':');
    Take('{');
    TakeName();
    file.Crc = TakeText();
    Take(',');
    TakeName();
    file.Version = TakeInt();
    Take(',');
    TakeName();
    file.Size = TakeInt();
    Take('}');
    file.Folder = Numbers::ToText(file.Version);
    const std::string path = file.Path;
    if (!manifest_.Add(std::move(file))) throw ManifestError("it names a path twice: " + path);
  }

  void TakeName() {
    TakeText();
    Take(':');
  }

  void SkipBlanks() {
    rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r\n"), rest_.size()));
  }
  bool TakeIf(char character) {
    SkipBlanks();
    if (!rest_.starts_with(character)) return false;
    rest_.remove_prefix(1);
    return true;
  }
  void Take(char character) {
    if (!TakeIf(character)) {
      throw ManifestError(std::string("a \"") + character + "\" is missing before " +
                          std::string(rest_.substr(0, 40)));
    }
  }
  std::string TakeText() {
    Take('"');
    const size_t end = rest_.find('"');
    if (end == std::string_view::npos) throw ManifestError("a text has no end");
    std::string text(rest_.substr(0, end));
    rest_.remove_prefix(end + 1);
    return text;
  }
  int32_t TakeInt() {
    SkipBlanks();
    const size_t end = std::min(rest_.find_first_of(",}"), rest_.size());
    int32_t value = 0;
    if (Numbers::ParseInt32(rest_.substr(0, end), value) != Numbers::ParseResult::Ok) {
      throw ManifestError("not a number: " +
                          std::string(rest_.substr(0, std::min<size_t>(end, 40))));
    }
    rest_.remove_prefix(end);
    return value;
  }

  std::string_view rest_;
  FileManifest& manifest_;
};

/// Reads the compact form. Paths share their folders: each record repeats only the number of
/// leading folders that it has in common with the one before.
class CompactManifestReader {
 public:
  static constexpr int FORMAT_VERSION = 2;
  static constexpr size_t MAX_DEPTH = 32;

  CompactManifestReader(ByteView bytes, FileManifest& manifest)
      : rest_(bytes), manifest_(manifest) {}

  void Read() {
    const int version = TakeByte();
    if (version != FORMAT_VERSION) {
      throw ManifestError(Format("Unsupported manifest version {0}. Only {1} is supported.",
                                 version, FORMAT_VERSION));
    }
    flags_ = TakeByte();
    names_ = TakeBytes(TakeNumber());
    ReadVersions();
    if (flags_ & kHasAncestor && TakeByte() != 0) TakeNumber();
    TakeNumber();  // Kept free by the writer.
    TakeNumber();  // How many folders and names there are, for readers with tables of fixed size.
    const uint64_t file_count = TakeNumber();
    for (uint64_t i = 0; i < file_count; i++) ReadFile(i == 0);
  }

 private:
  enum Flags { kHasAncestor = 1, kHasMd5 = 2, kHasCrc = 4, kHasSize = 8 };
  struct Version {
    int32_t Id;
    std::string Folder;  // Ten digits of time.
  };

  void ReadVersions() {
    const uint64_t count = TakeNumber();
    if (count > rest_.size() / 2) throw ManifestError("there are fewer versions than it says");
    for (uint64_t i = 0; i < count; i++) {
      const auto id = static_cast<int32_t>(TakeNumber());
      const auto time = static_cast<uint32_t>(TakeNumber());
      versions_.push_back({id, Format("{0:0000000000}", time)});
    }
  }

  void ReadFile(bool is_first) {
    const uint64_t shared_depth = is_first ? 0 : TakeNumber();
    if (shared_depth > depth_) throw ManifestError("a path shares more than the last one has");
    size_t length = shared_depth == 0 ? 0 : ends_[shared_depth - 1];
    path_.resize(length);
    depth_ = shared_depth;
    for (uint64_t new_segments = TakeNumber(); new_segments > 0; new_segments--) {
      if (depth_ == MAX_DEPTH) throw ManifestError("a path is too deep");
      const uint64_t begin = TakeNumber();
      const uint64_t size = TakeNumber();
      if (begin > names_.size() || size > names_.size() - begin) {
        throw ManifestError(Format("a name at {0} of length {1} lies outside {2} bytes", begin,
                                   size, names_.size()));
      }
      if (depth_ > 0) path_ += '/';
      path_ += AsText(names_.subspan(begin, size));
      ends_[depth_++] = path_.size();
    }

    const uint64_t version = TakeNumber();
    if (version >= versions_.size()) throw ManifestError("a file has an unknown version");
    FileManifest::File file{
        .Path = path_, .Folder = versions_[version].Folder, .Version = versions_[version].Id};
    if (flags_ & kHasMd5) TakeBytes(16);
    if (flags_ & kHasCrc) file.Crc = Crypto::ToHex(TakeBytes(4));
    if (flags_ & kHasSize) file.Size = static_cast<int32_t>(TakeNumber());
    manifest_.Add(std::move(file));
  }

  ByteView TakeBytes(uint64_t count) {
    if (count > rest_.size()) throw ManifestError("it ends too early");
    const ByteView taken = rest_.first(count);
    rest_ = rest_.subspan(count);
    return taken;
  }
  uint8_t TakeByte() { return TakeBytes(1)[0]; }
  /// Seven bits a byte, the lowest first.
  uint64_t TakeNumber() {
    uint64_t number = 0;
    for (int shift = 0; shift < 70; shift += 7) {
      const uint8_t byte = TakeByte();
      number |= static_cast<uint64_t>(byte & 0x7F) << shift;
      if (byte < 0x80) return number;
    }
    throw ManifestError("a number has no end");
  }

  ByteView rest_;
  FileManifest& manifest_;
  int flags_ = 0;
  ByteView names_;
  std::vector<Version> versions_;
  std::string path_;
  std::array<size_t, MAX_DEPTH> ends_{};  // Of the folders in `path_`.
  size_t depth_ = 0;
};

std::unique_ptr<FileManifest> FileManifest::Parse(ByteView bytes) {
  auto manifest = std::make_unique<FileManifest>();
  try {
    if (AsText(bytes).starts_with('{')) {
      JsonManifestReader(AsText(bytes), *manifest).Read();
    } else {
      CompactManifestReader(bytes, *manifest).Read();
    }
  } catch (const ManifestError& e) {
    Debug::LogErrorFormat("Cannot read the content manifest: {0}", e.what());
    return nullptr;
  }
  return manifest;
}

const FileManifest::File* FileManifest::Find(std::string_view path) const {
  const auto found = files_.find(Text::ToLower(path));
  return found == files_.end() ? nullptr : &found->second;
}

bool FileManifest::Add(File file) {
  const auto [entry, is_new] = files_.try_emplace(Text::ToLower(file.Path));
  if (is_new) entry->second = std::move(file);
  return is_new;
}

}  // namespace Pellix
