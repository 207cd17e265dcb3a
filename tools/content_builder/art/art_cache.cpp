/*
 * Keeps the bytes of costly results in files that are named by a hash of the painter version and
 * the recipe, so a change of either leads to a new file. Get reads or makes one result, GetAll
 * calls it from several threads for pictures stored as PNG, and DropUnused deletes files by the
 * time of their last change. The three share nothing but the folder.
 */
#include "art/art_cache.h"

#include <atomic>
#include <cstdlib>
#include <future>

#include "platform/system/clock.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"

namespace Vantor {

using Pellix::Bytes;
using Pellix::Crypto;
using Pellix::Files;

/// The folder for cached files; empty if the environment names none.
static std::string GetCacheFolder() {
  const char* cache = std::getenv("XDG_CACHE_HOME");
  const char* home = std::getenv("HOME");
  if (!cache && !home) return "";
  return (cache ? cache : std::string(home) + "/.cache") + "/vantor-pictures";
}

Bytes ArtCache::Get(std::string_view recipe, const std::function<Bytes()>& make) {
  const std::string folder = GetCacheFolder();
  if (folder.empty()) return make();
  const Bytes name = Crypto::Sha256(Pellix::AsBytes(GetPainterVersion() + std::string(recipe)));
  const std::string path = folder + "/" + Crypto::ToHex(name);
  // Each cached file ends with a hash of the content before it.
  if (Bytes kept = Files::Exists(path) ? Files::ReadAll(path) : Bytes();
      kept.size() > name.size()) {
    // For the content 1, 2, 3, the file has 35 bytes: the last 32 are the SHA-256 hash, and the
    // resize below leaves the first 3. A file that was cut short fails the comparison and is made
    // again.
    const Bytes hash(kept.end() - std::ssize(name), kept.end());
    kept.resize(kept.size() - hash.size());
    if (Crypto::Sha256(kept) == hash) {
      // DropUnused goes by the time of the last change, which reading alone would not renew.
      Files::Touch(path);
      return kept;
    }
  }
  Bytes made = make();
  Bytes file = made;
  for (const uint8_t byte : Crypto::Sha256(made)) file.push_back(byte);
  try {
    Files::CreateFolder(folder);
    Files::WriteAll(path, file);
  } catch (const Pellix::FileError&) {
    // Without the file, the next build only takes longer.
  }
  return made;
}

std::vector<Pellix::Picture> ArtCache::GetAll(std::span<const PictureOrder> orders) {
  std::vector<Pellix::Picture> pictures(orders.size());
  std::atomic<size_t> next = 0;
  const auto work = [&] {
    // Each index is handed out once, so no two threads write the same element, and the vector
    // already has its final size.
    for (size_t i = next++; i < orders.size(); i = next++) {
      pictures[i] =
          Pellix::Picture::FromPng(Get(orders[i].Recipe, [&] { return orders[i].Draw().ToPng(); }));
    }
  };
  constexpr int kThreads = 4;
  std::vector<std::future<void>> workers;
  for (int i = 0; i < kThreads; i++) workers.push_back(std::async(std::launch::async, work));
  // Rethrows an exception from the thread. The destructors of the other futures then still wait
  // for their threads, before the variables that these refer to are gone.
  for (std::future<void>& worker : workers) worker.get();
  return pictures;
}

void ArtCache::DropUnused() {
  constexpr int kDays = 30;
  const std::string folder = GetCacheFolder();
  if (!Files::Exists(folder)) return;
  const Pellix::DateTime limit = Pellix::Clock::GetUtcNow().AddDays(-kDays);
  try {
    for (const Files::Entry& file : Files::List(folder)) {
      if (file.Changed < limit) Files::Remove(folder + "/" + file.Name);
    }
  } catch (const Pellix::FileError&) {
    // Another process may be removing the same files.
  }
}

}  // namespace Vantor
