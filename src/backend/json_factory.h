#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "backend/json/meta_model.h"
#include "platform/system/exception.h"

namespace Vantor::Tarvo {

class MetaModelNotFoundException : public Pellix::Exception {
 public:
  using Exception::Exception;
};

/// The records of the backend's protocol, by their full names, such as
/// "Vantor.TarvoShared.Model.PlayerModel". Tests compare them with `expected_records.inc`, and the
/// fuzzer finds them here. Code that knows a record's type does not need this.
class JsonFactory {
 public:
  using MetaModels = std::map<std::string, const Corvane::Tarvo::MetaModel*, std::less<>>;

  static const MetaModels& GetMetaModels();
  static bool HasMetaModel(std::string_view name) { return GetMetaModels().contains(name); }
  /// Throws `MetaModelNotFoundException`.
  static const Corvane::Tarvo::MetaModel& GetMetaModel(std::string_view name);
};

}  // namespace Vantor::Tarvo
