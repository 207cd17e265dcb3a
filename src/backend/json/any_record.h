#pragma once

#include <memory>
#include <typeinfo>
#include <utility>

#include "backend/json/json_conversion.h"
#include "backend/json/meta_model.h"

namespace Corvane::Tarvo::inline Json {

/// A record that remembers its type, such as a command's arguments: they are written when the batch
/// is posted, and the command's callback may read them again. Copies share the record.
///
/// Pass a record whose type may vary as an `AnyRecord`, never as a pointer or reference to its
/// base: that would write only the base's fields.
class AnyRecord {
 public:
  /// Moves the record in: `Send(std::move(args))`.
  template <Record T>
  AnyRecord(T&& record)  // NOLINT(bugprone-forwarding-reference-overload): this is no `Record`.
      : model_(&MetaModel::Of<T>()), record_(std::make_shared<T>(std::forward<T>(record))) {}
  /// Creates a new record of the model's type.
  explicit AnyRecord(const MetaModel& model) : model_(&model), record_(model.CreateValue()) {}

  /// Null unless `T` is the record's type or one of its bases. Valid as long as any copy of this
  /// exists.
  template <Record T>
  T* As() const {
    return static_cast<T*>(model_->Cast(record_.get(), typeid(T)));
  }

  /// The record should be new, since fields that are missing in the text keep their value.
  friend void ReadJson(JsonReader& reader, AnyRecord& any) {
    any.model_->Read(reader, any.record_.get());
  }
  friend void WriteJson(JsonWriter& writer, const AnyRecord& any) {
    any.model_->Write(writer, any.record_.get());
  }

 private:
  const MetaModel* model_;
  std::shared_ptr<void> record_;
};

}  // namespace Corvane::Tarvo::inline Json
