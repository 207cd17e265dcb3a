#pragma once

#include <string>
#include <utility>

namespace Vantor {

/// An advisory lock on a file, until this goes or the process ends.
class FileLock {
 public:
  /// Creates the file. Throws `FileError`.
  explicit FileLock(const std::string& path);
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;
  ~FileLock();

  // The first two wait for their turn.
  void LockShared();
  void LockAlone();
  bool TryLockAlone();

 private:
  int file_;
};

/// Where the services keep everything. Only its owner can read it.
class ServicesFolder {
 public:
  /// Creates it. Throws `FileError`.
  explicit ServicesFolder(std::string path);

  const std::string& GetPath() const { return path_; }
  std::string GetDatabase() const { return path_ + "/accounts.sqlite"; }
  /// Talks of alliances, encrypted.
  std::string GetChats() const { return path_ + "/chats.sqlite"; }
  /// What all secrets are made from.
  std::string GetKey() const { return path_ + "/key"; }
  /// For the game and its battle servers: see `Secrets`.
  std::string GetSecrets() const { return path_ + "/secrets"; }
  /// What games have sent to the logger.
  std::string GetLog() const { return path_ + "/clients.log"; }
  /// Of the services that run, or ran last.
  std::string GetAddress() const { return path_ + "/address"; }
  /// Locked by the services that run, from before they write their address.
  std::string GetRunningLock() const { return path_ + "/running"; }
  /// Locked while services start.
  std::string GetStartingLock() const { return path_ + "/starting"; }
  /// Those who need the services share a lock on it.
  std::string GetUsersLock() const { return path_ + "/users"; }

 private:
  std::string path_;
};

}  // namespace Vantor
