#pragma once

#include <string>
#include <utility>

namespace Vantor {

/// An advisory lock on a file, until this is destroyed or the process ends.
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
  /// The key from which all secrets are derived.
  std::string GetKey() const { return path_ + "/key"; }
  /// For the game and its battle servers: see `Secrets`.
  std::string GetSecrets() const { return path_ + "/secrets"; }
  /// The log that games have sent.
  std::string GetLog() const { return path_ + "/clients.log"; }
  /// Address of the services that run, or ran last.
  std::string GetAddress() const { return path_ + "/address"; }
  /// Locked by the services that run, from before they write their address.
  std::string GetRunningLock() const { return path_ + "/running"; }
  /// Locked while services start.
  std::string GetStartingLock() const { return path_ + "/starting"; }
  /// Each user of the services holds a shared lock on it.
  std::string GetUsersLock() const { return path_ + "/users"; }

 private:
  std::string path_;
};

}  // namespace Vantor
