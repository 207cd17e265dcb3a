#pragma once

#include <string>

namespace Vantor::TarvoShared {
struct PlayerModel;
}

namespace Vantor::Tarvo {

class PlayerModelSerializer {
 public:
  /// The text over which client and backend both compute `SharedUtils::PlayerModelHash`. Only the
  /// returned string is allocated.
  static std::string Serialize(const TarvoShared::PlayerModel& model);
};

}  // namespace Vantor::Tarvo
