#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/bytes.h"
#include "script/script.h"

namespace Vantor {

struct ScriptSource;

/// A running script, built from text in the format that `tools/content_builder` reads. Requires a
/// `TestFramework` or `TestWorld`.
///
///     TestScript script("n: FlipFlopNode");
///     EXPECT_EQ(script.Fire("n.Trigger"), "n.Flip");
///     EXPECT_EQ(script.Read("n.Is Flip"), "False");
class TestScript {
 public:
  /// Throws if the text has a mistake. The script starts at once, for `entity`.
  explicit TestScript(std::string_view text, Entity* entity = nullptr);
  /// Only builds a script, for tests that start and own it in other ways.
  static std::shared_ptr<Script> Build(std::string_view text);
  /// Lets `ScriptSimLoader` give the script to entities immediately, as if its file had been
  /// loaded.
  static void Provide(std::string_view script_id, std::string_view text);
  static Bytes WriteFile(std::string_view text);
  ~TestScript();

  /// Triggers a flow input, such as "n.Trigger", and returns the result of `TakeFired`.
  std::string Fire(std::string_view input);
  /// Which flow outputs without a connection have fired since the last call: "n.Start, n.End".
  std::string TakeFired();
  /// The text form of a value output; lists as "[1, 2]". Throws what the node throws.
  std::string Read(std::string_view output);
  /// Sets an input's constant, such as an entity, which can't be written as text.
  void Set(std::string_view input, const AnyValue& value);

  Script* operator->() const { return script_.get(); }
  Script& operator*() const { return *script_; }

 private:
  explicit TestScript(const ScriptSource& source);
  Port& FindPort(std::string_view name, bool is_input) const;

  std::vector<std::string> node_names_;
  std::shared_ptr<Script> script_;
  std::string fired_;
};

}  // namespace Vantor
