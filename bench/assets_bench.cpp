/*
 * Measures how fast packed files are read and how smoothly a large one downloads. ReadAssets and
 * LookUpTable ask for the same names in the same order from the same kind of bundle, so their
 * ratio shows what an open Bundle costs beyond a plain hash lookup. The download can't be timed as
 * one loop: it steps an application itself and returns its worst frame.
 */
#include <algorithm>
#include <string>
#include <thread>
#include <unordered_map>

#include "assets/file_manifest.h"
#include "assets/manifest_writer.h"
#include "compare.h"
#include "content_server.h"
#include "platform/bundles/bundle.h"
#include "platform/bundles/bundle_file.h"
#include "platform/bundles/bundle_request.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

void ReadManifest(benchmark::State& state) {
  const auto get_path = [](uint32_t i) {
    return Format("assets/folder_{0}/{1:x16}{1:x8}.hd.assetbundle", i % 100, i * 7919);
  };
  ManifestWriter writer;
  // The largest product in a path, 19'999 * 7919 = 158'372'081, still fits in uint32_t.
  for (uint32_t i = 0; i < 20'000; i++) writer.Add(get_path(i), {i, static_cast<int>(i % 50), i});
  const Bytes manifest = writer.WriteBinary();
  for ([[maybe_unused]] const auto _ : state) {
    const auto read = IFileManifest::Parse(manifest);
    if (!read || !read->Find(get_path(19'999))) state.SkipWithError("the manifest is wrong");
  }
}

constexpr int kAssets = 1000;
// 7919 and 1000 share no factor, so the remainders visit each number below 1000 once: assets 0, 1
// and 2 get the numbers 0, 919 and 838. The names are unique but out of order.
std::string NameOf(int asset) { return "asset_" + std::to_string(asset * 7919 % kAssets); }

std::vector<std::string> GetNames() {
  std::vector<std::string> names;
  for (int i = 0; i < kAssets; i++) names.push_back(NameOf(i));
  return names;
}

/// Writes a bundle with `kAssets` assets, and returns its path.
std::string GetBundlePath() {
  // Static, so that the folder object outlives the benchmarks that map the file. Each call writes
  // the bundle again at the same path.
  static const TemporaryFolder kFolder;
  BundleWriter writer;
  for (const std::string& name : GetNames()) writer.Add(name, Bytes(1000));
  Files::WriteAll(kFolder.GetPath() + "/bundle", writer.Write());
  return kFolder.GetPath() + "/bundle";
}

void ReadAssets(benchmark::State& state) {
  TestApplication application;
  const Ref<Bundle> bundle = Bundle::Open(BundleFile::Map(GetBundlePath()));
  const std::vector<std::string> names = GetNames();
  for ([[maybe_unused]] const auto _ : state) {
    for (const std::string& name : names) {
      // Taking the first byte touches the asset's data as well as finding it, as LookUpTable does.
      benchmark::DoNotOptimize(static_cast<TextAsset&>(*bundle->ReadNow(name)).GetBytes()[0]);
    }
  }
}

void LookUpTable(benchmark::State& state) {
  // Must stay alive as long as the table, whose values are views and not copies.
  const auto file = BundleFile::Map(GetBundlePath());
  std::unordered_map<std::string, ByteView> table;
  for (const BundleFile::Entry& entry : file->GetEntries()) table.emplace(entry.Name, entry.Data);
  const std::vector<std::string> names = GetNames();
  for ([[maybe_unused]] const auto _ : state) {
    // The result of find() needs no check here, as GetNames also named the assets in the bundle.
    for (const std::string& name : names) benchmark::DoNotOptimize(table.find(name)->second[0]);
  }
}

/// In CPU seconds.
double GetLongestFrameOfDownload() {
  static const TemporaryFolder kFolder;
  const std::string file = kFolder.GetPath() + "/big";
  // The 60 << 20 = 62'914'560 bytes are written by the first call only; later calls find the file
  // in the static folder.
  if (!Files::Exists(file)) {
    BundleWriter writer;
    writer.Add("big", Bytes(60 << 20));
    Files::WriteAll(file, writer.Write());
  }
  TestApplication application;
  const Vantor::ContentServer server(kFolder.GetPath());
  BundleRequest request(server.GetAddress() + "big", 1);
  const Operation download = request.Send();
  double longest = 0;
  while (!download.IsDone()) {
    // Only the step lies between the two clock readings, so the sleep that gives the server time
    // to send isn't counted.
    const double start = GetThreadSeconds();
    application.Step(0.001);
    longest = std::max(longest, GetThreadSeconds() - start);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // A download that breaks off has few frames and would pass as a fast one.
  if (download.HasFailed()) throw Exception(request.GetError());
  return longest;
}

}  // namespace

void RegisterAssetsBenchmarks() {
  Limit("read a manifest of 20,000 files", 10'000, ReadManifest);
  Compare("1,000 assets of an open bundle", ReadAssets, "a table over the mapped file",
          LookUpTable);
  LimitLongest("longest frame while 60 MB arrive", 4000, GetLongestFrameOfDownload);
}

}  // namespace Pellix
