/*
 * Collects an event's fields as pairs of name and text in a vector, which keeps their order of
 * insertion and is searched from the front for each field added. The ways of adding differ in what
 * happens to a name that is taken: `Add` keeps the old text, `AddNew` throws and `Replace`
 * overwrites.
 */
#include "analytics/marketing/analytics_payload.h"

#include <algorithm>

#include "platform/system/exception.h"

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
  // Goes through the other `Add`, so a combined name such as "b|c" that is taken already keeps its
  // text.
  for (const auto& [field, text] : nested.fields_) Add(Format("{0}|{1}", name, field), text);
  return *this;
}

AnalyticsPayload& AnalyticsPayload::AddNew(const AnalyticsPayload& fields) {
  // Fields are added one at a time, so those before a clash stay in this payload when the
  // exception is thrown.
  for (const auto& [name, text] : fields.fields_) {
    if (std::ranges::find(fields_, name, &Fields::value_type::first) != fields_.end()) {
      throw ArgumentException("The event has this field already: " + name);
    }
    fields_.emplace_back(name, text);
  }
  return *this;
}

AnalyticsPayload& AnalyticsPayload::Replace(const AnalyticsPayload& fields) {
  for (const auto& [name, text] : fields.fields_) {
    const auto known = std::ranges::find(fields_, name, &Fields::value_type::first);
    if (known == fields_.end()) {
      fields_.emplace_back(name, text);
    } else {
      // The new text takes over the old one's position.
      known->second = text;
    }
  }
  return *this;
}

AnalyticsPayload& AnalyticsPayload::AddIfAny(std::string_view name, std::string_view text) {
  return text.empty() ? *this : Add(name, text);
}

}  // namespace Vantor
