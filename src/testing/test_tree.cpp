/*
 * Turns the text of a behaviour tree into the bytes of a content file, and from there into a tree
 * for tests. `Build` applies those bytes to a database of its own and constructs the tree at once,
 * while `Provide` hands them to the simulation's loader under the given id.
 */
#include "testing/test_tree.h"

#include "ai/behavior_trees/behavior_node_factory.h"
#include "ai/behavior_trees/behavior_sheets.h"
#include "ai/behavior_trees/behavior_tree_loader.h"
#include "game/game_service.h"
#include "tree_source.h"

namespace Vantor {

std::unique_ptr<BehaviorTree> TestTree::Build(std::string_view text) {
  ContentDatabase database(GetSchemaOf<BehaviorSheetId>());
  if (!database.ApplyPatch(WriteFile("test", text))) throw Exception("The tree has no file");
  return BehaviorNodeFactory::BuildOrThrow("test", database);
}

void TestTree::Provide(std::string_view uid, std::string_view text) {
  auto& loader = GameService::GetSim().BehaviorLoader;
  if (!loader) loader.Create();
  loader->AddFile(WriteFile(uid, text));
}

Bytes TestTree::WriteFile(std::string_view uid, std::string_view text) {
  Problems problems;
  TreeSource source = ReadTree(uid, text, std::string(uid), problems);
  // Only the first problem is reported, even if the text has several.
  if (!problems.IsEmpty()) throw Exception(problems.GetTexts()[0]);
  return std::move(source.File);
}

std::string TestTree::Tick(BehaviorTree& tree, Entity& entity, size_t count) {
  std::string letters;
  while (letters.size() < count) {
    // Each tick adds one letter, so the length of the text counts the ticks; a count of 0 returns
    // "" without running the tree.
    letters += EnumTable<ProcessSignal>::GetName(tree.ProcessTree(50, entity))[0];
  }
  return letters;
}

}  // namespace Vantor
