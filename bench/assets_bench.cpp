#include <algorithm>
#include <ctime>
#include <string>
#include <unordered_map>

#include "assets/file_manifest.h"
#include "compare.h"
#include "content_server.h"
#include "platform/bundle.h"
#include "platform/bundle_request.h"
#include "platform/bundle_writer.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

void AppendNumber(std::string& bytes, uint32_t value) {
  for (; value >= 0x80; value >>= 7) bytes += static_cast<char>(value | 0x80);
  bytes += static_cast<char>(value);
}

/// 20,000 files in 100 folders, in the compact form.
std::string WriteManifest() {
  constexpr uint32_t kNameLength = 24;
  std::string names;
  for (int i = 0; i < 20'100; i++) {
    std::string name = std::to_string(i);
    name.resize(kNameLength, 'x');
    names += name;
  }
  std::string manifest = "\2\14";
  AppendNumber(manifest, static_cast<uint32_t>(names.size()));
  manifest += names + "\1\5\7" + std::string(1, '\0');
  AppendNumber(manifest, 20'100);
  AppendNumber(manifest, 20'000);
  for (uint32_t i = 0; i < 20'000; i++) {
    const bool begins_folder = i % 200 == 0;
    if (i > 0) AppendNumber(manifest, begins_folder ? 0 : 1);
    AppendNumber(manifest, begins_folder ? 2 : 1);
    if (begins_folder) {
      AppendNumber(manifest, (20'000 + i / 200) * kNameLength);
      AppendNumber(manifest, kNameLength);
    }
    AppendNumber(manifest, i * kNameLength);
    AppendNumber(manifest, kNameLength);
    manifest += std::string("\0crc!", 5);
    AppendNumber(manifest, i);
  }
  return manifest;
}

void ReadManifest(benchmark::State& state) {
  const std::string manifest = WriteManifest();
  for ([[maybe_unused]] const auto _ : state) {
    const auto read = FileManifest::Parse(AsBytes(manifest));
    if (!read || read->GetFiles().size() != 20'000) state.SkipWithError("the manifest is wrong");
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
