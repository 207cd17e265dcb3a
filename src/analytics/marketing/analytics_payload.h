#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/vantor.h"
#include "platform/text/format.h"

namespace Vantor {

/// The payload of a marketing analytics event: names and texts, in the order in which they were
/// added. `Add` doesn't change the value of an existing name.
class AnalyticsPayload {
 public:
  using Fields = std::vector<std::pair<std::string, std::string>>;

  AnalyticsPayload() = default;
  AnalyticsPayload(std::initializer_list<std::pair<std::string_view, FormatArgument>> fields);

  AnalyticsPayload& Add(std::string_view name, const FormatArgument& value);
  /// Adds the fields of `nested`, each as "NAME|FIELD".
  AnalyticsPayload& Add(std::string_view name, const AnalyticsPayload& nested);
  AnalyticsPayload& AddIf(bool is_known, std::string_view name, const FormatArgument& value) {
    return is_known ? Add(name, value) : *this;
  }
  /// Adds nothing if the text is empty.
  AnalyticsPayload& AddIfAny(std::string_view name, std::string_view text);
  /// Throws an `ArgumentException` for a name that exists already.
  AnalyticsPayload& AddNew(const AnalyticsPayload& fields);
  /// Adds `fields`, replacing existing ones with the same names.
  AnalyticsPayload& Replace(const AnalyticsPayload& fields);

  bool IsEmpty() const { return fields_.empty(); }
  const Fields& GetFields() const { return fields_; }

 private:
  Fields fields_;
};

}  // namespace Vantor
