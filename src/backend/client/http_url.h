#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane::Tarvo::inline Client {

namespace RequestUtils {

/// Escapes all but letters, digits and -_.!~*'() as "%" and two hex digits for each byte.
std::string EscapeDataString(std::string_view text);
/// Decodes escaped bytes. Keeps a "+", and a "%" without two hex digits.
std::string UnescapeDataString(std::string_view text);

}  // namespace RequestUtils

struct HttpParameter {
  std::string Name;
  std::string Value;
};

/// The query of an address, or a form. Names may repeat.
class HttpQueryParamCollection {
 public:
  HttpQueryParamCollection() = default;
  /// `query` must not begin with "?". A parameter without exactly one "=" gets an empty name, and
  /// its value is the text up to the first "=".
  explicit HttpQueryParamCollection(std::string_view query);

  /// Throws `InvalidOperationException` if name and value are empty.
  void Add(std::string name, std::string value);
  void Remove(std::string_view name, bool ignore_case = false);
  void Clear() { parameters_.clear(); }

  const std::vector<HttpParameter>& GetParameters() const { return parameters_; }
  /// Lists each name once.
  std::vector<std::string> GetNames() const;
  std::vector<std::string> GetValues(std::string_view name, bool ignore_case = false) const;
  bool ContainsName(std::string_view name, bool ignore_case = false) const {
    return !GetValues(name, ignore_case).empty();
  }
  std::string ToString(std::span<const std::string> exclude_names = {}) const;

 private:
  std::vector<HttpParameter> parameters_;
};

namespace HttpUtility {

/// `query` may begin with "?".
HttpQueryParamCollection ParseQueryString(std::string_view query);

}  // namespace HttpUtility

/// Builds an address piece by piece.
class HttpUrl {
 public:
  explicit HttpUrl(std::string_view base_url);

  /// Scheme, user, host, and the port unless it is the default. Throws `ArgumentException` unless
  /// the address is absolute.
  static std::string GetRoot(std::string_view url);
  static std::string Combine(std::string_view url,
                             std::initializer_list<std::string_view> segments);

  HttpUrl& AppendPathSegment(std::string_view segment);
  HttpUrl& AppendPathSegments(std::initializer_list<std::string_view> segments);
  HttpUrl& AddQueryParam(std::string name, std::string value);
  HttpUrl& AddQueryParams(std::span<const HttpParameter> parameters);
  HttpUrl& RemoveQueryParam(std::string_view name, bool ignore_case = false);
  HttpUrl& RemoveQueryParams(std::span<const std::string> names, bool ignore_case = false);
  HttpUrl& ResetToRoot();

  std::string ToString() const;

  /// Everything before the query.
  std::string Path;
  HttpQueryParamCollection QueryParams;
};

}  // namespace Corvane::Tarvo::inline Client
