/*
 * Loads one bundle as a routine whose slow steps run in the background. A local path is mapped and
 * the request ends there. A URL with a version tries the cache first and downloads if that yields
 * no valid bundle; with version 0 it downloads at once. Each step leaves its outcome in the shared
 * `result_`, and `Finish` then publishes the error and completes the operation that `Send`
 * returned.
 */
#include "platform/bundles/bundle_request.h"

#include "platform/bundles/bundle_cache.h"
#include "platform/bundles/bundle_file.h"
#include "platform/system/background.h"
#include "platform/system/crypto.h"

namespace Pellix::inline Platform {

namespace {

/// Returns the bundle; null if `answer` isn't a valid one.
std::shared_ptr<const BundleFile> StoreInCache(const std::string& address, int version,
                                               uint32_t crc, Bytes answer) {
  const std::shared_ptr<const BundleFile> received = BundleFile::FromBytes(std::move(answer));
  const auto is_expected = [&] { return crc == 0 || Crypto::Crc32(received->GetBytes()) == crc; };
  // The null check must stay in front, because `is_expected` uses the bundle.
  const bool is_kept = received && version != 0 && is_expected() &&
                       BundleCache::Write(address, version, received->GetBytes());
  // Mapped rather than in memory, since the system can drop a mapped file's pages when memory runs
  // short.
  const auto mapped = is_kept ? BundleCache::Open(address, version) : nullptr;
  // If the bundle can't be stored or opened again, the copy in memory is delivered.
  return mapped ? mapped : received;
}

}  // namespace

BundleRequest::BundleRequest(std::string address, int version, uint32_t crc)
    : address_(std::move(address)),
      version_(version),
      crc_(crc),
      download_(WebRequest::Method::Get, address_) {}

void BundleRequest::SetHeader(std::string_view name, std::string_view value) {
  download_.SetHeader(name, value);
}
void BundleRequest::SetLowPriority() { download_.SetLowPriority(); }

Operation BundleRequest::Send() {
  routine_ = OwnedRoutine(Routines::Start(nullptr, Run()));
  return done_;
}

Ref<Bundle> BundleRequest::OpenBundle() const {
  return done_.IsDone() && result_->Kept ? Bundle::Open(result_->Kept) : nullptr;
}

Routine BundleRequest::Run() {
  const bool is_local = address_.find("://") == std::string::npos;
  if (is_local || version_ != 0) {
    // The task gets copies instead of `this`, so it can still run after the request is destroyed.
    const Operation read = Prepare([is_local, address = address_, version = version_] {
      return is_local ? BundleFile::Map(address) : BundleCache::Open(address, version);
    });
    co_await read;
    if (is_local || result_->IsSound) {
      Finish(result_->IsSound ? "" : "The file holds no bundle");
      co_return;
    }
  }

  const Operation sent = download_.Send();
  co_await sent;
  // Shared, because a `std::function` must be copyable and the bytes should not be copied with it.
  const auto answer = std::make_shared<Bytes>(download_.TakeBytes());
  if (sent.HasFailed()) {
    // Even freeing an incomplete large answer could take a whole frame.
    Background::Run([answer] { *answer = Bytes(); });
    Finish(download_.GetError());
    co_return;
  }
  const Operation checked = Prepare([answer, address = address_, version = version_, crc = crc_] {
    return StoreInCache(address, version, crc, std::move(*answer));
  });
  co_await checked;
  Finish(result_->IsSound ? "" : "The answer is no bundle");
}

Operation BundleRequest::Prepare(std::function<File()> make) const {
  // Holds its own reference to the result and a copy of the flag, so it doesn't need the request
  // to exist. Call `SetCacheOnly` before `Send`, or a step already under way will miss it.
  return Background::Run([result = result_, make = std::move(make), is_wanted = !is_cache_only_] {
    const File file = make();
    // Unpacks the pictures off the main path, so that `TakePicture` finds them ready. A bundle
    // that is only stored is spared the work.
    if (file && is_wanted) file->DecodePictures();
    *result = {.IsSound = file != nullptr, .Kept = is_wanted ? file : nullptr};
  });
}

void BundleRequest::Finish(std::string error) {
  // Set before the operation completes, so that whoever waits for it sees the final text.
  error_ = std::move(error);
  done_.Finish(error_.empty());
}

}  // namespace Pellix::inline Platform
