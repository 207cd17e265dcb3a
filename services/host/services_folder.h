#pragma once

#include <string>
#include <utility>

#include "platform/system/file_lock.h"

namespace Vantor {

using Pellix::FileLock;

/// The folder in which the services store all data. Only the folder's owner has access. All
/// functions return paths.
class ServicesFolder {
 public:
  /// Creates the folder if necessary. Throws `FileError`.
  explicit ServicesFolder(std::string path);

  const std::string& GetPath() const { return path_; }
  std::string GetDatabase() const { return path_ + "/accounts.sqlite"; }
  /// The encrypted chat messages of alliances.
  std::string GetChats() const { return path_ + "/chats.sqlite"; }
  /// The key from which all secrets are derived.
  std::string GetKey() const { return path_ + "/key"; }
  /// Secrets for the game and its battle servers, see `Secrets`.
  std::string GetSecrets() const { return path_ + "/secrets"; }
  /// The operators' log, which also contains messages from games.
  std::string GetLog() const { return path_ + "/clients.log"; }
  /// This file contains the latest address of the services, even after they have ended.
  std::string GetAddress() const { return path_ + "/address"; }
  /// Locked while services are running. The services first take this lock, then write their
  /// address.
  std::string GetRunningLock() const { return path_ + "/running"; }
  /// Locked while services are being started.
  std::string GetStartingLock() const { return path_ + "/starting"; }
  /// With the option "--while-used", the services end when no program holds a lock on this file.
  std::string GetUsersLock() const { return path_ + "/users"; }

 private:
  std::string path_;
};

}  // namespace Vantor
