/*
 * Turns the collected files into a manifest, as JSON text or in the compact binary layout. Both
 * walk the map in path order, which makes the output repeatable and, in the binary form, puts
 * paths with common folders side by side. The binary writer gathers names, versions and records
 * separately, because their sizes and counts must stand before them.
 */
#include "assets/manifest_writer.h"

#include <algorithm>
#include <vector>

#include "assets/remote_file_manifest_binary.h"
#include "core/utils/string_utils.h"
#include "platform/text/format.h"

namespace Pellix {

// Unsigned LEB128: seven bits a byte, lowest first, with the top bit set while more follow. 300
// becomes 0xAC 0x02.
static void AppendNumber(Bytes& bytes, size_t number) {
  for (; number >= 0x80; number >>= 7) bytes.push_back(static_cast<uint8_t>(number | 0x80));
  bytes.push_back(static_cast<uint8_t>(number));
}

Bytes ManifestWriter::WriteJson() const {
  std::string entries;
  for (const auto& [path, file] : files_) {
    if (!entries.empty()) entries += ',';
    entries += Format(R"("{0}":{{"crc":"{1:X8}","version":{2},"size":{3}}})", path, file.Crc,
                      file.Version, file.Size);
  }
  return ToBytes(R"({"paths":{)" + entries + "}}\n");
}

Bytes ManifestWriter::WriteBinary() const {
  std::string names;
  size_t segment_count = 0;
  std::map<int32_t, size_t> version_indexes;
  Bytes versions;
  Bytes records;
  std::vector<std::string> last;
  for (const auto& [path, file] : files_) {
    std::vector<std::string> segments = StringUtils::StringToList(path, "/");
    // The last segment, which names the file, is never shared.
    const auto first_new =
        std::mismatch(segments.begin(), segments.end() - 1, last.begin(), last.end()).first;
    // After "a/b/c", the path "a/b/d" shares 2 segments and adds 1. The first record has nothing
    // to share with, so it leaves this number out.
    if (!last.empty()) AppendNumber(records, first_new - segments.begin());
    AppendNumber(records, segments.end() - first_new);
    for (auto segment = first_new; segment != segments.end(); ++segment, ++segment_count) {
      AppendNumber(records, names.size());
      AppendNumber(records, segment->size());
      names += *segment;
    }
    last = std::move(segments);

    // The map's size before the insertion is the new version's index, which matches its place in
    // `versions`.
    const auto [version, is_new] = version_indexes.emplace(file.Version, version_indexes.size());
    if (is_new) {
      AppendNumber(versions, static_cast<uint32_t>(file.Version));  // Id.
      AppendNumber(versions, static_cast<uint32_t>(file.Version));  // Time.
    }
    AppendNumber(records, version->second);
    // Highest byte first, as the reader shifts them back in.
    for (const int shift : {24, 16, 8, 0}) {
      records.push_back(static_cast<uint8_t>(file.Crc >> shift));
    }
    AppendNumber(records, file.Size);
  }

  using Binary = RemoteFileManifestBinary;
  Bytes bytes = {Binary::FORMAT_VERSION, Binary::HasCrc | Binary::HasSize};
  AppendNumber(bytes, names.size());
  bytes.insert(bytes.end(), names.begin(), names.end());
  AppendNumber(bytes, version_indexes.size());
  bytes.insert(bytes.end(), versions.begin(), versions.end());
  // The zero fills the reserved number.
  for (const size_t number : {size_t{0}, segment_count, files_.size()}) AppendNumber(bytes, number);
  bytes.insert(bytes.end(), records.begin(), records.end());
  return bytes;
}

}  // namespace Pellix
