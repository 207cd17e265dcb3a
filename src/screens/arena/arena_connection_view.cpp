/*
 * Measures latency while the player searches for a match and rates it as good, poor or bad.
 * Replies to the view's own pings go through OnPing, which updates a count of bad results, may
 * cancel the search, and shows the rating. A PingReceived event ends the view's own pings and
 * feeds its rating through the same path.
 */
#include "screens/arena/arena_connection_view.h"

#include <algorithm>

#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "game/game_utils.h"
#include "match/relay/battle_transport_manager.h"
#include "platform/math/numbers.h"

namespace Vantor {

ArenaConnectionView::ArenaConnectionView(const MatchmakingElements& elements)
    : elements_(elements),
      transport_(BattleTransportManager::Create(Settings::GetInstance().AlternateTransport)) {
  events_.OnClient(EventId::PingReceived, [this](const Boxed<int>& quality) {
    timer_.Stop();
    constexpr int kFarTooMany = 10;
    // The surplus keeps the count above the threshold although OnPing(0) lowers it by one. With a
    // threshold of 3, it becomes 13, then 12, and the search is cancelled at once. Other ratings
    // reset it to 0.
    high_ping_count_ =
        quality.Value == static_cast<int>(Quality::Bad)
            ? GameUtils::GetGameConstantAsInt("PVP_PING_COUNT_THRESHOLD") + kFarTooMany
            : 0;
    OnPing(0);
  });
}

// Defined here because the header merely declares BattleTransportManager, and unique_ptr needs the
// full type to delete it.
ArenaConnectionView::~ArenaConnectionView() = default;

void ArenaConnectionView::StartPingTimer() {
  const int interval = GameUtils::GetGameConstantAsInt("PVP_PING_INTERVAL_MS");
  timer_.StartRepeating(static_cast<float>(interval) / 1000, [this] {
    // Skips this tick while a reply is outstanding, so slow replies don't overlap. OnPing clears
    // the flag.
    if (std::exchange(is_pinging_, true)) return;
    transport_->Ping(lifetime_.Bind([this](float milliseconds) { OnPing(milliseconds); }));
  });
}

void ArenaConnectionView::OnPing(float milliseconds) {
  is_pinging_ = false;
  const auto is_above = [&](const char* constant) {
    return milliseconds > static_cast<float>(GameUtils::GetGameConstantAsInt(constant));
  };
  // The limits themselves still count as the better rating: with limits of 100 and 200 ms, 200 is
  // Poor and 201 is Bad.
  const Quality quality = is_above("PVP_PING_SLOW_ERROR_THRESHOLD_MS")     ? Quality::Bad
                          : is_above("PVP_PING_SLOW_WARNING_THRESHOLD_MS") ? Quality::Poor
                                                                           : Quality::Good;
  const int threshold = GameUtils::GetGameConstantAsInt("PVP_PING_COUNT_THRESHOLD");
  // Poor lowers the count just like Good. Since the count stops at one above the threshold, a
  // single better ping brings it back within the limit. With a threshold of 3, the fourth bad ping
  // in a row from 0 cancels the search.
  if (quality != Quality::Bad) {
    high_ping_count_ = std::max(high_ping_count_ - 1, 0);
  } else if (high_ping_count_ <= threshold) {
    high_ping_count_++;
  }
  if (high_ping_count_ > threshold) SendClientEvent(EventId::ArenaFindMatchAutoBooted, Boxed(2));
  Show(quality, Numbers::ToInt32(milliseconds));
}

void ArenaConnectionView::Show(Quality quality, int milliseconds) const {
  const bool is_bad = quality == Quality::Bad;
  elements_.GetConnectionMessageElement().SetVisible(quality != Quality::Good);
  elements_.GetMatchmakingElement().SetAnimatorTrigger(quality == Quality::Good ? "ConnectionOff"
                                                       : is_bad                 ? "ConnectionError"
                                                                                : "ConnectionPoor");
  if (quality == Quality::Good) return;
  elements_.GetImpactLabel().SetText(
      Service::GetLang().Get(is_bad ? StringId::PING_THRESHOLD_2 : StringId::PING_THRESHOLD_1));
  SendClientEvent(
      is_bad ? EventId::NetworkPingWarning2Displayed : EventId::NetworkPingWarning1Displayed,
      Boxed(milliseconds));
}

}  // namespace Vantor
