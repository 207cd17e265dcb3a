#include "backend/client/name_value_collection.h"

#include <algorithm>

#include "platform/text/text.h"

namespace Corvane::Tarvo::inline Client {

static auto IsNamed(std::string_view name) {
  return [name](const auto& item) { return Pellix::Text::EqualsIgnoreCase(item.Name, name); };
}

void NameValueCollection::Add(std::string_view name, std::string value) {
  auto item = std::ranges::find_if(items_, IsNamed(name));
  if (item == items_.end()) item = items_.insert(item, {std::string(name), {}});
  item->Values.push_back(std::move(value));
}

void NameValueCollection::Add(const NameValueCollection& collection) {
  // Copies the items, since `collection` may be this object.
  for (const Item& item : std::vector(collection.items_)) {
    for (const std::string& value : item.Values) Add(item.Name, value);
  }
}

void NameValueCollection::Set(std::string_view name, std::string value) {
  Remove(name);
  Add(name, std::move(value));
}

void NameValueCollection::Remove(std::string_view name) { std::erase_if(items_, IsNamed(name)); }

std::string NameValueCollection::Get(std::string_view name) const {
  std::string joined;
  for (const std::string& value : GetValues(name)) joined += value + ',';
  if (!joined.empty()) joined.pop_back();
  return joined;
}

std::vector<std::string> NameValueCollection::GetValues(std::string_view name) const {
  const auto item = std::ranges::find_if(items_, IsNamed(name));
  return item == items_.end() ? std::vector<std::string>() : item->Values;
}

std::vector<std::string> NameValueCollection::GetAllKeys() const {
  std::vector<std::string> names;
  for (const Item& item : items_) names.push_back(item.Name);
  return names;
}

std::vector<std::pair<std::string, std::string>> NameValueCollection::ToDictionary() const {
  std::vector<std::pair<std::string, std::string>> pairs;
  for (const Item& item : items_) pairs.emplace_back(item.Name, Get(item.Name));
  return pairs;
}

}  // namespace Corvane::Tarvo::inline Client
