#include "analytics/marketing/analytics_payload.h"

#include <algorithm>

namespace Vantor {

AnalyticsPayload::AnalyticsPayload(
    std::initializer_list<std::pair<std::string_view, FormatArgument>> fields) {
  for (const auto& [name, value] : fields) Add(name, value);
}

AnalyticsPayload& AnalyticsPayload::Add(std::string_view name, const FormatArgument& value) {
  const bool is_taken =
      std::ranges::find(fields_, name, &Fields::value_type::first) != fields_.end();
  if (!is_taken) fields_.emplace_back(name, value.ToText(""));
  return *this;
}

AnalyticsPayload& AnalyticsPayload::Add(std::string_view name, const AnalyticsPayload& nested) {
  for (const auto& [field, text] : nested.fields_) Add(Format("{0}|{1}", name, field), text);
  return *this;
}

AnalyticsPayload& AnalyticsPayload::AddIfAny(std::string_view name, std::string_view text) {
  return text.empty() ? *this : Add(name, text);
}

}  // namespace Vantor
