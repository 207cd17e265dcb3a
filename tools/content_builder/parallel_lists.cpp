#include "parallel_lists.h"

#include <algorithm>
#include <set>

#include "platform/text/format.h"

namespace Vantor {

using Pellix::Column;

std::vector<Column> ParallelLists::GetAll() const {
  std::vector<Column> all = Needed;
  all.insert(all.end(), Optional.begin(), Optional.end());
  return all;
}

/// The newest patch that has the list; `sheets` if none does.
static const SheetBuilder& FindOwner(const SheetBuilder& sheets,
                                     std::span<const SheetBuilder> below, const std::string& uid,
                                     Column list) {
  const auto has_list = [&](const SheetBuilder& patch) { return patch.GetLength(uid, list) > 0; };
  if (has_list(sheets)) return sheets;
  const auto older = std::find_if(below.rbegin(), below.rend(), has_list);
  return older == below.rend() ? sheets : *older;
}

void CheckLengths(const SheetBuilder& sheets, std::span<const ParallelLists> groups,
                  std::span<const SheetBuilder> below, Problems& problems) {
  for (const ParallelLists& group : groups) {
    const std::vector<Column> lists = group.GetAll();
    for (const std::string& uid : sheets.GetUids(lists[0].Sheet)) {
      std::string lengths;
      std::set<size_t> different;
      for (size_t i = 0; i < lists.size(); i++) {
        const SheetBuilder& owner = FindOwner(sheets, below, uid, lists[i]);
        const size_t length = owner.GetLength(uid, lists[i]);
        if (length == 0 && i >= group.Needed.size()) continue;
        different.insert(length);
        lengths += Pellix::Format(" {0} ({1})", sheets.GetName(lists[i]),
                                  owner.CountWrittenEntries(uid, lists[i]));
      }
      if (different.size() < 2) continue;
      sheets.NameRow(uid, lists[0].Sheet)
          .Report("these lists must have one length:" + lengths, problems);
    }
  }
}

void CompleteLists(SheetBuilder& sheets, std::span<const ParallelLists> groups,
                   Problems& problems) {
  CheckLengths(sheets, groups, {}, problems);
  for (const ParallelLists& group : groups) sheets.FillUp(group.GetAll());
}

}  // namespace Vantor
