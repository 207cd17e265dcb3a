#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "platform/scenes/asset.h"
#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// Builds a bundle file from objects.
class BundleWriter {
 public:
  /// A second object of the same name replaces the first.
  void Add(std::string_view name, Bytes data, AssetKind kind = AssetKind::Bytes) {
    objects_.insert_or_assign(std::string(name), Object{kind, std::move(data)});
  }
  /// `bundle`: the file name of a bundle to whose objects this one refers.
  void AddDependency(std::string_view bundle) { dependencies_.emplace(bundle); }

  /// The same objects give the same bytes, whatever the order of adding.
  Bytes Write() const;

 private:
  struct Object {
    AssetKind Kind;
    Bytes Data;
  };
  std::map<std::string, Object> objects_;
  std::set<std::string> dependencies_;
};

}  // namespace Pellix::inline Platform
