/*
 * Turns the text of a shader file into a `ShaderSource`, or throws a `ShaderError` that names the
 * line. The lines before the first "[pass]" are settings and properties, which are split into
 * words and looked up in the tables below; what follows is kept as code. `Parse` drives this line
 * by line and hands the rest of a line from method to method as a shrinking view. Each call of
 * `ParseShader` uses a parser of its own, because the result is moved out of it.
 */
#include "platform/rendering/shader_parser.h"

#include <optional>

#include "platform/math/numbers.h"
#include "platform/text/enum_table.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

template <class T>
struct Word {
  std::string_view Name;
  T Meaning;
};

constexpr Word<DrawQueue> kQueues[] = {{"opaque", DrawQueue::Opaque},
                                       {"sky", DrawQueue::Sky},
                                       {"transparent", DrawQueue::Transparent}};
constexpr Word<BlendMode> kBlends[] = {{"off", BlendMode::Off},
                                       {"alpha", BlendMode::Alpha},
                                       {"add", BlendMode::Add},
                                       {"multiply", BlendMode::Multiply}};
constexpr Word<CullMode> kCulls[] = {
    {"back", CullMode::Back}, {"front", CullMode::Front}, {"off", CullMode::Off}};
constexpr Word<DepthMode> kDepths[] = {
    {"write", DepthMode::Write}, {"read", DepthMode::Read}, {"off", DepthMode::Off}};
constexpr Word<PropertyKind> kValues[] = {{"float", PropertyKind::Float},
                                          {"color", PropertyKind::Color}};
constexpr Word<TextureShape> kTextures[] = {{"texture", TextureShape::Flat},
                                            {"volume", TextureShape::Volume},
                                            {"cubemap", TextureShape::Cube}};

// The array's size is deduced, so a table can grow without a change here. Names must match
// exactly, including their case.
template <class T, size_t N>
std::optional<T> Translate(const Word<T> (&words)[N], std::string_view name) {
  for (const Word<T>& word : words) {
    if (word.Name == name) return word.Meaning;
  }
  return std::nullopt;
}

// Cuts the next word off the front of `rest`. Trimming first skips repeated spaces, and an empty
// result means that the line is used up.
std::string_view TakeWord(std::string_view& rest) {
  rest = Text::Trim(rest);
  return Text::TakeUpTo(rest, ' ');
}

class Parser {
 public:
  ShaderSource Parse(std::string_view text) {
    while (!text.empty()) {
      line_++;
      const std::string_view line = Text::TakeUpTo(text, '\n');
      // The order of these cases matters: once a pass has begun, blank lines and "//" lines belong
      // to its code and are kept, while before that they are skipped.
      if (line == "[pass]") {
        source_.Passes.emplace_back();
      } else if (!source_.Passes.empty()) {
        (source_.Passes.back() += line) += '\n';
      } else if (!line.empty() && !line.starts_with("//")) {
        ParseSetting(line);
      }
    }
    if (source_.Passes.empty()) Fail("[pass] is missing");
    return std::move(source_);
  }

 private:
  [[noreturn]] void Fail(const std::string& message) const {
    throw ShaderError("line " + Numbers::ToText(line_) + ": " + message);
  }

  void ParseSetting(std::string_view rest) {
    const std::string_view name = TakeWord(rest);
    // The first word decides between a property and a setting, so a new setting must not share a
    // name with `kValues` or `kTextures`.
    if (const auto kind = Translate(kValues, name)) return ParseProperty(*kind, {}, rest);
    if (const auto shape = Translate(kTextures, name)) {
      return ParseProperty(PropertyKind::Texture, *shape, rest);
    }
    const std::string_view value = TakeWord(rest);
    // Both name and value must fit. "off" stands in three tables, so the value alone does not tell
    // which setting is meant; with "blend maybe" no call succeeds and the line is reported.
    const auto set = [&](std::string_view setting, const auto& words, auto& target) {
      const auto meaning = Translate(words, value);
      if (name == setting && meaning) target = *meaning;
      return name == setting && meaning;
    };
    const bool is_known = set("queue", kQueues, source_.Queue) ||
                          set("blend", kBlends, source_.Blend) ||
                          set("cull", kCulls, source_.Cull) || set("depth", kDepths, source_.Depth);
    if (!is_known) Fail("there is no setting " + std::string(name) + " " + std::string(value));
  }

  /// The default is one number for red, green and blue, or one for each channel.
  void ParseProperty(PropertyKind kind, TextureShape shape, std::string_view rest) {
    const std::string_view name = TakeWord(rest);
    float values[4] = {1, 1, 1, 1};
    int count = 0;
    for (std::string_view word = TakeWord(rest); !word.empty(); word = TakeWord(rest)) {
      // The count is checked first, so a fifth number fails before `values[4]` is touched.
      if (count == 4 || Numbers::ParseFloat(word, values[count]) != Numbers::ParseResult::Ok) {
        Fail("what stands after " + std::string(name) + " is no colour or number");
      }
      count++;
    }
    // "0.5" gives 0.5, 0.5, 0.5 and opacity 1. With two numbers, "0.5 0.25", blue and opacity stay
    // 1; with none, all four do.
    if (count == 1) values[1] = values[2] = values[0];
    // A name that is declared twice gives two entries, of which `Shader::FindProperty` returns the
    // first.
    source_.Properties.push_back({Shader::GetPropertyId(name),
                                  std::string(name),
                                  kind,
                                  shape,
                                  {values[0], values[1], values[2], values[3]}});
  }

  int32_t line_ = 0;
  ShaderSource source_;
};

}  // namespace

ShaderSource ParseShader(std::string_view text) { return Parser().Parse(text); }

}  // namespace Pellix::inline Platform
