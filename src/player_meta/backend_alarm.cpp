#include "player_meta/backend_alarm.h"

#include <algorithm>
#include <utility>

#include "player_meta/player_meta_utils.h"

namespace Vantor {

void BackendAlarm::Start(int64_t time, std::function<void()> callback) {
  time_ = time;
  callback_ = std::move(callback);
  Wait();
}

void BackendAlarm::Wait() {
  // The clock is checked this often, since timers can lose minutes in an hour.
  constexpr int64_t kLongestSeconds = 10;
  const int64_t seconds = (time_ - PlayerMetaUtils::GetTime() + 999) / 1000;
  timer_.Start(static_cast<float>(std::clamp<int64_t>(seconds, 0, kLongestSeconds)), [this] {
    if (PlayerMetaUtils::GetTime() < time_) return Wait();
    std::exchange(callback_, {})();
  });
}

}  // namespace Vantor
