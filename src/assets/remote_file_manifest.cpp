/*
 * Parses the JSON manifest into a map from lower-case path to entry, and answers lookups from it.
 * Parse finds the paths object in the text and lets ReadFiles and ReadEntry walk it strictly in
 * order. Whatever they reject ends in Parse as an exception, which drops the half-filled manifest
 * and returns null.
 */
#include "assets/remote_file_manifest.h"

#include <utility>

#include "core/json/json_text_reader.h"
#include "core/logging/debug.h"
#include "platform/system/folders.h"
#include "platform/text/text.h"

namespace Pellix {

namespace {

// Takes the next key and checks only the kind of its value, which is why the names may differ but
// not the order.
void BeginValue(JsonTextReader& reader, JsonKind kind) {
  std::string_view name;
  if (!reader.NextKey(name) || reader.PeekKind() != kind) {
    reader.Fail("A file needs its checksum, version and size, in this order.");
  }
}

int32_t ReadInteger(JsonTextReader& reader) {
  BeginValue(reader, JsonKind::Number);
  const JsonNumber number = reader.ReadNumber();
  if (!number.IsInteger || !std::in_range<int32_t>(number.Integer)) {
    reader.Fail("An integer of 32 bits is expected.");
  }
  return static_cast<int32_t>(number.Integer);
}

RemoteFileManifest::Entry ReadEntry(JsonTextReader& reader) {
  RemoteFileManifest::Entry entry;
  reader.BeginObject();
  BeginValue(reader, JsonKind::Text);
  entry.Checksum = reader.ReadText();
  entry.Version = ReadInteger(reader);
  entry.Bytes = ReadInteger(reader);
  std::string_view name;
  if (reader.NextKey(name)) reader.Fail("Nothing follows the size.");
  return entry;
}

}  // namespace

std::unique_ptr<RemoteFileManifest> RemoteFileManifest::Parse(std::string_view text) {
  constexpr std::string_view kPathsKey = R"("paths":{)";
  // A literal search, so a space between the colon and the brace would already count as invalid.
  const size_t key = text.find(kPathsKey);
  if (key == std::string_view::npos) {
    Debug::LogError(text.empty() ? "Could not build manifest from empty json"
                                 : "Could not build manifest from invalid json");
    return nullptr;
  }
  auto manifest = std::make_unique<RemoteFileManifest>();
  try {
    // The key text ends with the opening brace, and the reader has to start on it, hence one
    // character back.
    JsonTextReader reader(text.substr(key + kPathsKey.size() - 1));
    manifest->ReadFiles(reader);
  } catch (const JsonDeserializationException& e) {
    Debug::LogErrorFormat("Could not build manifest from invalid json: {0}", e.what());
    return nullptr;
  }
  return manifest;
}

void RemoteFileManifest::ReadFiles(JsonTextReader& reader) {
  reader.BeginObject();
  for (std::string_view path; reader.NextKey(path);) {
    if (Folders::LeadsOutside(path)) reader.Fail("The path leads out of its folder.");
    // Lower case makes two paths that differ only in case the same key, so they fail as a
    // repetition.
    const auto [file, is_new] = files_.try_emplace(Text::ToLower(path));
    if (!is_new) reader.Fail("The path comes twice.");
    file->second = ReadEntry(reader);
  }
}

std::optional<ManifestFile> RemoteFileManifest::Find(std::string_view path) const {
  const auto found = files_.find(Text::ToLower(path));
  if (found == files_.end()) return std::nullopt;
  const Entry& entry = found->second;
  // The address keeps the caller's spelling, not the lower-case key: "Units/A.bin" of version 3
  // gives "3/Units/A.bin".
  return ManifestFile{.Address = Format("{0}/{1}", entry.Version, path),
                      .Version = entry.Version,
                      .Size = entry.Bytes,
                      .Crc = entry.Checksum};
}

void RemoteFileManifest::ReportMissing(std::string_view path) const {
  Debug::LogErrorFormat("Unable to find {0} in the file manifest.", path);
}

}  // namespace Pellix
