/*
 * Gets one bundle by way of the coroutine Run. It opens a local path directly; for a web address
 * it tries the cache and then the download. An answer is checked, stored if it has a version, and
 * opened. Run ends by calling Finish, which settles the error and then the operation that Send has
 * returned.
 */
#include "platform/bundle_request.h"

#include "platform/background.h"
#include "platform/bundle_cache.h"
#include "platform/console.h"
#include "platform/files.h"

namespace Pellix::inline Platform {

BundleRequest::BundleRequest(std::string address, int version)
    : address_(std::move(address)),
      version_(version),
      download_(WebRequest::Method::Get, address_) {}

void BundleRequest::SetHeader(std::string_view name, std::string_view value) {
  download_.SetHeader(name, value);
}
void BundleRequest::SetLowPriority() { download_.SetLowPriority(); }

Operation BundleRequest::Send() {
  routine_ = OwnedRoutine(Routines::Start(nullptr, Run()));
  return done_;
}

// error_ is set before done_, so that whoever waits on done_ finds the outcome in place.
void BundleRequest::Finish(std::string error) {
  error_ = std::move(error);
  done_.Finish(error_.empty());
}

Routine BundleRequest::Run() {
  const bool is_local = address_.find("://") == std::string::npos;
  const bool is_cached = !is_local && version_ != 0 && BundleCache::Has(address_, version_);
  if (is_local || is_cached) {
    const std::string path = is_local ? address_ : BundleCache::GetPath(address_, version_);
    if (is_cached) BundleCache::Touch(address_, version_);
    const Pending<Ref<Bundle>> opening = Bundle::OpenFile(path);
    co_await opening;
    bundle_ = opening.GetResult();
    if (bundle_ && is_cache_only_) Destroy(bundle_);
    if (bundle_.IsSet() || is_local) {
      Finish(bundle_.IsSet() ? "" : "The file holds no bundle");
      co_return;
    }
    // Without the removal, Has would offer the same unusable file to the next request.
    BundleCache::Remove(address_, version_);
  }

  const Operation sent = download_.Send();
  co_await sent;
  status_code_ = download_.GetStatusCode();
  if (!download_.GetError().empty()) {
    Finish(download_.GetError());
    co_return;
  }
  // Shared with the background task, which holds copies and no pointer to this request, since the
  // request may be destroyed meanwhile.
  const auto content = std::make_shared<Bytes>(download_.TakeBytes());
  if (!Bundle::IsSound(*content)) {
    Finish("The answer is no bundle");
    co_return;
  }
  if (version_ != 0) {
    // A full disk costs the next download, not this one.
    const Operation written = Background::Run([address = address_, version = version_, content] {
      try {
        BundleCache::Write(address, version, *content);
      } catch (const FileError& e) {
        Console::Write(ConsoleType::Warning, e.what());
      }
    });
    // The bytes are moved away below, so the writer must be done with them first.
    co_await written;
  }
  if (!is_cache_only_) bundle_ = Bundle::OpenBytes(std::move(*content), "a download");
  Finish("");
}

}  // namespace Pellix::inline Platform
