/*
 * Turns purchases and gifts of currency into fields of text and hands them to `Put`, which passes
 * them to `Output` or drops them. `Put` asks only whether there is an `Output`, so callers have to
 * check `IsInitialized` themselves.
 */
#include "platform/device/analytics_sdk.h"

#include "platform/device/device.h"
#include "platform/math/numbers.h"
#include "platform/rendering/screen.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

void AnalyticsSdk::LogPurchase(std::string_view item, std::string_view currency, int32_t cost,
                               int32_t quantity) const {
  // `Output` gets a view of this local array, so it must copy what it wants to keep after it
  // returns.
  const std::pair<std::string, std::string> fields[] = {{"currency", std::string(currency)},
                                                        {"cost", std::to_string(cost)},
                                                        {"quantity", std::to_string(quantity)}};
  Put("purchase", item, fields);
}

void AnalyticsSdk::LogCurrencyGiven(std::string_view currency, double amount) const {
  // `std::to_string` would always write six decimals for a double, such as 2.500000.
  const std::pair<std::string, std::string> fields[] = {{"amount", Format("{0}", amount)}};
  Put("currency", currency, fields);
}

std::vector<std::pair<std::string, std::string>> AnalyticsSdk::GetDeviceInfo() {
  const Resolution screen = Screen::GetCurrentResolution();
  return {{"device_name", Device::Get().Model},
          {"os", "linux"},
          {"device_dpi", Format("{0}", Screen::GetDpi())},
          {"device_width", std::to_string(screen.Width)},
          {"device_height", std::to_string(screen.Height)}};
}

}  // namespace Pellix::inline Platform
