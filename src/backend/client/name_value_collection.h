#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Corvane::Tarvo::inline Client {

/// Headers of a request, in the order of adding. Each has one or more values. The case of names
/// makes no difference.
class NameValueCollection {
 public:
  void Add(std::string_view name, std::string value);
  void Add(const NameValueCollection& collection);
  /// Replaces all values of the name, and moves it to the end.
  void Set(std::string_view name, std::string value);
  void Remove(std::string_view name);
  void Clear() { items_.clear(); }

  int GetCount() const { return static_cast<int>(items_.size()); }
  /// The values joined with ","; empty without any.
  std::string Get(std::string_view name) const;
  std::vector<std::string> GetValues(std::string_view name) const;
  std::vector<std::string> GetAllKeys() const;
  /// Each name with its joined values, as from `Get`.
  std::vector<std::pair<std::string, std::string>> ToDictionary() const;

 private:
  struct Item {
    std::string Name;
    std::vector<std::string> Values;
  };

  std::vector<Item> items_;
};

}  // namespace Corvane::Tarvo::inline Client
