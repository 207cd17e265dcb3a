#include <algorithm>
#include <ctime>
#include <string>
#include <unordered_map>

#include "assets/file_manifest.h"
#include "assets/manifest_writer.h"
#include "compare.h"
#include "content_server.h"
#include "platform/bundle.h"
#include "platform/bundle_request.h"
#include "platform/bundle_writer.h"
#include "platform/files.h"
#include "platform/format.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

void ReadManifest(benchmark::State& state) {
  const auto get_path = [](uint32_t i) {
    return Format("assets/folder_{0}/{1:x16}{1:x8}.hd.assetbundle", i % 100, i * 7919);
  };
  ManifestWriter writer;
  for (uint32_t i = 0; i < 20'000; i++) writer.Add(get_path(i), {i, static_cast<int>(i % 50), i});
  const Bytes manifest = writer.WriteBinary();
  for ([[maybe_unused]] const auto _ : state) {
    const auto read = IFileManifest::Parse(manifest);
    if (!read || !read->Find(get_path(19'999))) state.SkipWithError("the manifest is wrong");
  }
}

constexpr int kAssets = 1000;
std::string NameOf(int asset) { return "asset_" + std::to_string(asset * 7919 % kAssets); }

void ReadAssets(benchmark::State& state) {
  TestApplication application;
  BundleWriter writer;
  for (int i = 0; i < kAssets; i++) writer.Add(NameOf(i), Bytes(1000));
  const Ref<Bundle> bundle = Bundle::OpenBytes(writer.Write(), "benchmark");
  std::vector<std::string> names;
  for (int i = 0; i < kAssets; i++) names.push_back(NameOf(i));
  for ([[maybe_unused]] const auto _ : state) {
    for (const std::string& name : names) benchmark::DoNotOptimize(bundle->ReadNow(name));
  }
}

void LookUpTable(benchmark::State& state) {
  std::unordered_map<std::string, ByteView> table;
  std::vector<std::string> names;
  for (int i = 0; i < kAssets; i++) {
    names.push_back(NameOf(i));
    table[names.back()] = {};
  }
  for ([[maybe_unused]] const auto _ : state) {
    for (const std::string& name : names) benchmark::DoNotOptimize(table.find(name)->second);
  }
}

/// What this thread has worked, so that others on the machine don't count.
double GetThreadSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

/// In seconds.
double GetLongestFrameOfDownload() {
  static const TemporaryFolder kFolder;
  const std::string file = kFolder.GetPath() + "/big";
  if (!Files::Exists(file)) {
    BundleWriter writer;
    writer.Add("big", Bytes(200 << 20));
    Files::WriteAll(file, writer.Write());
  }
  TestApplication application;
  const Vantor::ContentServer server(kFolder.GetPath());
  BundleRequest request(server.GetAddress() + "big", 1);
  const Operation download = request.Send();
  double longest = 0;
  while (!download.IsDone()) {
    const double start = GetThreadSeconds();
    application.Step(0.001);
    longest = std::max(longest, GetThreadSeconds() - start);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return longest;
}

}  // namespace

void RegisterAssetsBenchmarks() {
  Limit("read a manifest of 20,000 files", 10'000, ReadManifest);
  Compare("1,000 assets of an open bundle", ReadAssets, "look them up in a table", LookUpTable);
  LimitLongest("longest frame while 200 MB arrive", 4000, GetLongestFrameOfDownload);
}

}  // namespace Pellix
