// Nodes that read the game's tables. A cell that a row lacks reads as 0 or empty; an unknown sheet
// or column fails the node.

#include "combat/health/formula_evaluator.h"
#include "content/content_database.h"
#include "content/schema/shared_names.h"
#include "content/schema/sheet_id.h"
#include "game/game_service.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

// Looks up cells and row names in the content tables by the names that a script gives.
// `CMSBaseValueNode` turns sheet and column names into a `Column` and caches it; the classes
// derived from it then fetch the row and read the cell as their own type. They must call
// `GetColumn` before `GetRow`, which takes its sheet from the column found. Unknown sheet or
// column names end in an `ArgumentException`, while a missing cell gives a zero, default or null
// result. The formula node goes one step further and evaluates the cell's text for a source and a
// target.
SheetIndex GetSheetByName(std::string_view name) {
  const auto sheet = FindSheet(Service::GetContentDatabase().GetSchema(), name);
  if (!sheet) throw ArgumentException(Format("There is no sheet \"{0}\"", name));
  return *sheet;
}

// Builds each element of type `T` from the matching value, so the source may hold another type,
// such as views for a list of texts. An empty source gives an empty list, not null.
template <class T>
ListValue<T> CopyToList(const auto& values) {
  ListValue<T> list = ListValue<T>::Create();
  for (const auto& value : values) list->emplace_back(value);
  return list;
}

/// The base of nodes that read one cell, by the names of its sheet, column and row.
class CMSBaseValueNode : public ScriptNode {
 protected:
  /// Looks the column up again only if the inputs have changed.
  Column GetColumn() {
    const TextValue sheet = sheet_.GetValue();
    const TextValue name = column_.GetValue();
    // On the first call `found_` is empty, which forces a lookup. Afterwards both names must
    // match, as the same column name may occur in another sheet.
    if (!found_ || sheet != found_sheet_ || name != found_name_) {
      // Cleared before the lookup, which can throw. After a failure the cache is thus empty, and
      // the next call searches again, even for names that were found earlier.
      found_.reset();
      found_ = FindColumn(Service::GetContentDatabase().GetSchema(), GetSheetByName(sheet.Get()),
                          name.Get());
      if (!found_) {
        throw ArgumentException(Format("{0} has no column \"{1}\"", sheet.Get(), name.Get()));
      }
      // Stored only after success, so whenever `found_` is set, these two names are the ones that
      // led to it.
      found_sheet_ = sheet;
      found_name_ = name;
    }
    return *found_;
  }
  // The row's name is not cached: it is read at each call, so a script can step through rows while
  // the column lookup is reused.
  const Row& GetRow(Column column) const {
    return Service::GetContentDatabase().GetRow(column.Sheet, row_.GetValue().Get());
  }

 private:
  std::optional<Column> found_;
  TextValue found_sheet_;
  TextValue found_name_;
  NameInput<&kOneOf<SheetId>> sheet_{this, "Sheet"};
  NameInput<&kColumnOfSheet> column_{this, "Column"};
  NameInput<&kRowOfSheet> row_{this, "Row"};
};

// `read` takes a fallback as its second argument. `T` must be the type that the reader returns, so
// the two template arguments have to be chosen together.
template <class T, T (Row::*read)(Column, T) const>
class CMSValueNode final : public CMSBaseValueNode {
  T GetCell() {
    const Column column = GetColumn();
    // `T()` is the fallback for a missing cell: false, 0 or 0.0, depending on the type.
    return (GetRow(column).*read)(column, T());
  }

  ValueOutput<&CMSValueNode::GetCell> value_{this, "value"};
};

class CMSStringValueNode final : public CMSBaseValueNode {
  TextValue GetCell() {
    const Column column = GetColumn();
    // Called without a fallback, so that a missing cell can be told apart and turned into a
    // default `TextValue`.
    const auto text = GetRow(column).GetString(column);
    return text ? text_.Give(*text) : TextValue();
  }

  KeptText text_;
  ValueOutput<&CMSStringValueNode::GetCell> value_{this, "value"};
};

/// Each read creates a new list; null if the cell is empty.
template <class T, auto read>
class CMSArrayValueNode final : public CMSBaseValueNode {
  ListValue<T> GetCell() {
    const Column column = GetColumn();
    const auto values = (GetRow(column).*read)(column);
    // Emptiness is tested first because `CopyToList` would return an empty list where this node
    // promises null.
    return values.empty() ? ListValue<T>() : CopyToList<T>(values);
  }

  ValueOutput<&CMSArrayValueNode::GetCell> value_{this, "value"};
};

class CMSIntFormulaNode final : public CMSBaseValueNode {
  // The column is resolved before the source is tested, so a wrong sheet or column name throws
  // even when there is no source.
  int32_t Evaluate() {
    const Column column = GetColumn();
    const Entity* source = source_.GetValue();
    const Entity* target = target_.GetValue();
    // A formula needs a source, so without one the result is 0 and nothing is evaluated. A missing
    // target is allowed and is passed on as a default `InstanceId`.
    if (!source) return 0;
    return GameService::Get().FormulaEvaluator->EvaluateFormula(
        GetRow(column).GetString(column, ""),
        {.Source = source->GetInstanceId(),
         .Target = target ? target->GetInstanceId() : InstanceId()});
  }

  SelfInput source_{this, "source"};
  ValueInput<Entity*> target_{this, "target"};
  ValueOutput<&CMSIntFormulaNode::Evaluate> value_{this, "value"};
};

// An unknown sheet throws in `GetSheetByName`. Each call builds a new list, so a script that
// changes one doesn't affect later reads.
ListValue<TextValue> GetAllUids(const NameOf<&kOneOf<SheetId>>& sheet) {
  return CopyToList<TextValue>(
      Service::GetContentDatabase().GetAllUids(GetSheetByName(sheet.Get())));
}

const NodeFunction kContentQueries[] = {
    {"CMSAllUidsNode", {"Sheet"}, GetAllUids, "uids"},
    {"CMSUidNode",
     {"Sheet", "Uid"},
     [](const NameOf<&kOneOf<SheetId>>&, const NameOf<&kRowOfSheet>& uid) -> TextValue {
       // Hands the chosen name back unchanged. No table is consulted, so this doesn't show that
       // the row exists.
       return uid;
     },
     "uid"},
};

}  // namespace

// Each reader is paired with its element type here; for the scalar nodes a mismatch doesn't
// compile, as `CMSValueNode` ties both to one `T`.
void AddContentQueryNodes(NodeTypes& types) {
  const std::string prefix = "Vantor.Script.Nodes.Queries.CMS.";
  types.Add<CMSValueNode<bool, &Row::GetBool>>(prefix + "CMSBoolValueNode");
  types.Add<CMSValueNode<int32_t, &Row::GetInt>>(prefix + "CMSIntValueNode");
  types.Add<CMSValueNode<float, &Row::GetFloat>>(prefix + "CMSFloatValueNode");
  types.Add<CMSStringValueNode>(prefix + "CMSStringValueNode");
  types.Add<CMSArrayValueNode<int32_t, &Row::GetIntArray>>(prefix + "CMSIntArrayValueNode");
  types.Add<CMSArrayValueNode<float, &Row::GetFloatArray>>(prefix + "CMSFloatArrayValueNode");
  types.Add<CMSArrayValueNode<TextValue, &Row::GetStringArray>>(prefix + "CMSStringArrayValueNode");
  types.Add<CMSIntFormulaNode>(prefix + "CMSIntFormulaNode");
  types.AddFunctions(prefix + "{0}", kContentQueries);
}

}  // namespace Vantor
