#include <cstdlib>

#include "ai/behavior_trees/behavior_node_factory.h"
#include "ai/behavior_trees/behavior_sheets.h"
#include "ai/behavior_trees/behavior_tree.h"
#include "content/content_database.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"
#include "testing/test_world.h"
#include "tree_source.h"

namespace Pellix {
namespace {

bool IsAnyOpen(const BehaviorNode& node) {
  for (int i = 0; i < node.GetChildCount(); i++) {
    if (IsAnyOpen(node.GetChild(i))) return true;
  }
  return node.GetState() == NodeState::Opened;
}

void Run(const BehaviorTree& model, Vantor::TestWorld& world) {
  Entity& entity = world.AddWalker({});
  const auto tree = model.Replicate();
  try {
    for (int tick = 0; tick < 8; tick++) tree->ProcessTree(50, entity);
    tree->ToText();
    tree->Cancel();
  } catch (const Exception&) {
    // In a battle, only this character's tree would end.
  }
  if (IsAnyOpen(tree->GetRoot())) std::abort();
}

}  // namespace

/// A behaviour tree's file or text must be refused, or its trees must run and leave no node open.
void Fuzz(ByteView input) {
  Vantor::TestWorld world;
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  const std::string_view text(reinterpret_cast<const char*>(input.data()), input.size());
  Vantor::Problems problems;
  ContentDatabase database(GetSchemaOf<Vantor::BehaviorSheetId>());
  if (!database.ApplyPatch(text.starts_with("QVY") ? Bytes(input.begin(), input.end())
                                                   : ReadTree("t", text, "t", problems).File)) {
    return;
  }
  int trees_left = 4;
  for (const Row& row : database.GetRows(Vantor::BehaviorSheetId::Trees)) {
    const auto model = Vantor::BehaviorNodeFactory::CreateBehaviorTree(row.GetUid(), database);
    if (model) Run(*model, world);
    if (--trees_left == 0) return;
  }
}

}  // namespace Pellix
