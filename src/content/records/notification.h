#pragma once

#include <string>
#include <utility>

#include "platform/scenes/object.h"
#include "platform/text/date_time.h"

namespace Vantor {

/// A notification that the device shall show, or has shown while the game was closed. Missing texts
/// are empty.
struct Notification : Pellix::Object {
  Notification(std::string uid, std::string message, std::string sound_name, Pellix::DateTime time,
               std::string key, std::string object_id)
      : NotificationUid(std::move(uid)),
        Message(std::move(message)),
        SoundName(std::move(sound_name)),
        Time(time),
        Key(std::move(key)),
        ObjectId(std::move(object_id)) {}
  /// For a notification that was shown: the device reports only these three values.
  Notification(std::string uid, std::string message, Pellix::DateTime time)
      : Notification(std::move(uid), std::move(message), "", time, "", "") {}

  std::string NotificationUid;
  std::string Message;  // In the player's language.
  std::string SoundName;
  Pellix::DateTime Time;
  std::string Key;
  std::string ObjectId;
};

}  // namespace Vantor
