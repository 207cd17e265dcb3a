#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "backend/json/object_type.h"
#include "backend/json/record.h"

namespace Corvane::Tarvo::inline Json {

class JsonReader;
class JsonWriter;

/// One key of a record, and how its value is read and written.
struct PropertyMetaModel {
  using Reader = void (*)(JsonReader& reader, void* value);
  using Writer = void (*)(JsonWriter& writer, const void* value);

  std::string_view GetJsonName() const {
    return std::string_view(QuotedKey).substr(1, QuotedKey.size() - 3);
  }

  std::string QuotedKey;  // With its colon.
  ObjectType Kind;
  std::ptrdiff_t Offset;  // From the record to the argument of `Read` and `Write`.
  Reader Read;
  Writer Write;
};

/// The fields of a `JSON_RECORD` type, so that one piece of code reads and writes all types. A
/// `record` argument must have exactly this type; `AnyRecord` ensures that.
class MetaModel {
 public:
  /// Created by the first call. Defined in `meta_model_builder.h`.
  template <Record T>
  static const MetaModel& Of();

  std::shared_ptr<void> CreateValue() const { return create_(); }
  /// Reads a JSON object into `record`, which should be new. Ignores unknown keys and null values.
  void Read(JsonReader& reader, void* record) const;
  void Write(JsonWriter& writer, const void* record) const;

  /// In the order in which they are written.
  std::span<const PropertyMetaModel> GetProperties() const { return properties_; }
  /// Whether one of the properties is a map of untyped values.
  bool HasRawData() const;
  /// `record` as a `type`; null unless that is the record's own type or one of its bases.
  void* Cast(void* record, const std::type_info& type) const;

 private:
  friend class MetaModelBuilder;

  struct Layer {
    const std::type_info* Type;
    std::ptrdiff_t Offset;
  };

  MetaModel() = default;
  /// The number of properties if none has this key.
  size_t IndexOf(std::string_view key) const;

  std::vector<PropertyMetaModel> properties_;
  std::vector<Layer> layers_;  // The record and its bases.
  std::shared_ptr<void> (*create_)() = nullptr;
};

}  // namespace Corvane::Tarvo::inline Json
