#include "backend/client/http_url.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <utility>

#include "platform/system/exception.h"
#include "platform/text/text.h"

namespace Corvane::Tarvo::inline Client {

using Pellix::Text;
using RequestUtils::EscapeDataString;
using RequestUtils::UnescapeDataString;

std::string RequestUtils::EscapeDataString(std::string_view text) {
  return Text::EscapeAllBut("-_.!~*'()", text);
}

std::string RequestUtils::UnescapeDataString(std::string_view text) {
  std::string plain;
  plain.reserve(text.size());
  for (size_t i = 0; i < text.size(); i++) {
    const char* digits = text.data() + i + 1;
    uint8_t byte = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
      plain += static_cast<char>(byte);
      i += 2;
    } else {
      plain += text[i];
    }
  }
  return plain;
}

static bool HasName(const HttpParameter& parameter, std::string_view name, bool ignore_case) {
  return ignore_case ? Text::EqualsIgnoreCase(parameter.Name, name) : parameter.Name == name;
}

HttpQueryParamCollection::HttpQueryParamCollection(std::string_view query) {
  while (!query.empty()) {
    std::string_view piece = Text::TakeUpTo(query, '&');
    const bool is_pair = std::ranges::count(piece, '=') == 1;
    HttpParameter parameter;
    if (is_pair) parameter.Name = UnescapeDataString(Text::TakeUpTo(piece, '='));
    parameter.Value = UnescapeDataString(Text::TakeUpTo(piece, '='));
    if (parameter.Name.empty() && parameter.Value.empty()) continue;
    parameters_.push_back(std::move(parameter));
  }
}

void HttpQueryParamCollection::Add(std::string name, std::string value) {
  if (name.empty() && value.empty()) {
    throw Pellix::InvalidOperationException(
        "Can't add a name/value pair where both the name and value are null or empty.");
  }
  parameters_.push_back({std::move(name), std::move(value)});
}

void HttpQueryParamCollection::Remove(std::string_view name, bool ignore_case) {
  std::erase_if(parameters_, [&](const auto& entry) { return HasName(entry, name, ignore_case); });
}

std::vector<std::string> HttpQueryParamCollection::GetNames() const {
  std::vector<std::string> names;
  for (const HttpParameter& parameter : parameters_) {
    if (std::ranges::count(names, parameter.Name) == 0) names.push_back(parameter.Name);
  }
  return names;
}

std::vector<std::string> HttpQueryParamCollection::GetValues(std::string_view name,
                                                             bool ignore_case) const {
  std::vector<std::string> values;
  for (const HttpParameter& parameter : parameters_) {
    if (HasName(parameter, name, ignore_case)) values.push_back(parameter.Value);
  }
  return values;
}

std::string HttpQueryParamCollection::ToString(std::span<const std::string> exclude_names) const {
  std::string query;
  for (const auto& [name, value] : parameters_) {
    if (!name.empty() && std::ranges::count(exclude_names, name) > 0) continue;
    if (!query.empty()) query += '&';
    if (!name.empty()) query += EscapeDataString(name) + '=';
    query += EscapeDataString(value);
  }
  return query;
}

HttpQueryParamCollection HttpUtility::ParseQueryString(std::string_view query) {
  return HttpQueryParamCollection(query.substr(query.starts_with('?') ? 1 : 0));
}

HttpUrl::HttpUrl(std::string_view base_url)
    : Path(Text::TakeUpTo(base_url, '?')), QueryParams(Text::TakeUpTo(base_url, '?')) {}

std::string HttpUrl::GetRoot(std::string_view url) {
  const size_t scheme_end = url.find("://");
  if (scheme_end == 0 || scheme_end == std::string_view::npos) {
    throw Pellix::ArgumentException("Not an absolute address: " + std::string(url));
  }
  std::string_view root = url.substr(0, url.find_first_of("/?#", scheme_end + 3));
  const std::string_view usual_port = root.starts_with("https:") ? ":443" : ":80";
  if (root.starts_with("http") && root.ends_with(usual_port)) root.remove_suffix(usual_port.size());
  return UnescapeDataString(root);
}

std::string HttpUrl::Combine(std::string_view url,
                             std::initializer_list<std::string_view> segments) {
  return HttpUrl(url).AppendPathSegments(segments).ToString();
}

HttpUrl& HttpUrl::AppendPathSegment(std::string_view segment) {
  if (!Path.ends_with('/')) Path += '/';
  while (segment.starts_with('/')) segment.remove_prefix(1);
  while (segment.ends_with('/')) segment.remove_suffix(1);
  Path += Text::EscapeAllBut("-_.~:/#[]@!$&'()*+,;=", UnescapeDataString(segment));
  return *this;
}

HttpUrl& HttpUrl::AppendPathSegments(std::initializer_list<std::string_view> segments) {
  for (const std::string_view segment : segments) AppendPathSegment(segment);
  return *this;
}

HttpUrl& HttpUrl::AddQueryParam(std::string name, std::string value) {
  QueryParams.Add(std::move(name), std::move(value));
  return *this;
}

HttpUrl& HttpUrl::AddQueryParams(std::span<const HttpParameter> parameters) {
  for (const auto& [name, value] : parameters) AddQueryParam(name, value);
  return *this;
}

HttpUrl& HttpUrl::RemoveQueryParam(std::string_view name, bool ignore_case) {
  QueryParams.Remove(name, ignore_case);
  return *this;
}

HttpUrl& HttpUrl::RemoveQueryParams(std::span<const std::string> names, bool ignore_case) {
  for (const std::string& name : names) RemoveQueryParam(name, ignore_case);
  return *this;
}

HttpUrl& HttpUrl::ResetToRoot() {
  Path = GetRoot(Path);
  QueryParams.Clear();
  return *this;
}

std::string HttpUrl::ToString() const {
  const std::string query = QueryParams.ToString();
  return query.empty() ? Path : Path + '?' + query;
}

}  // namespace Corvane::Tarvo::inline Client
