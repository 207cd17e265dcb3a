/*
 * Holds the adapter's parts that aren't templates: reading a text as a JSON object, and the check
 * that guards each conversion into a record.
 */
#include "backend/xrq_json_adapter.h"

#include <array>

namespace Vantor::Tarvo {

using Corvane::Tarvo::JsonKind;

std::optional<Corvane::Tarvo::JsonObject> XRQJsonAdapter::ToDictionary(std::string_view text) {
  if (text.empty()) return std::nullopt;
  return DeserializeFromString<JsonObject>(text);
}

void XRQJsonAdapter::RequireObject(JsonKind kind) {
  if (kind == JsonKind::Object) return;
  constexpr std::array kNames = {"", "Boolean", "Number", "Text", "Array"};
  // Keeps the index below in range: a kind added before `Object` without a name stops the build.
  static_assert(kNames.size() == static_cast<size_t>(JsonKind::Object));
  throw Corvane::Tarvo::JsonDeserializationException(
      std::string("Unable to deserialize from object, was ") + kNames[static_cast<size_t>(kind)]);
}

}  // namespace Vantor::Tarvo
