#include "parallel_lists.h"

#include <set>

#include "platform/text/format.h"

namespace Vantor {

using Pellix::Column;

std::vector<Column> ParallelLists::GetAll() const {
  std::vector<Column> all = Needed;
  all.insert(all.end(), Optional.begin(), Optional.end());
  return all;
}

static size_t GetLength(const SheetBuilder& sheets, std::span<const SheetBuilder> below,
                        const std::string& uid, Column list) {
  size_t length = sheets.GetLength(uid, list);
  for (auto patch = below.rbegin(); length == 0 && patch != below.rend(); ++patch) {
    length = patch->GetLength(uid, list);
  }
  return length;
}

void CheckLengths(const SheetBuilder& sheets, std::span<const ParallelLists> groups,
                  std::span<const SheetBuilder> below, Problems& problems) {
  for (const ParallelLists& group : groups) {
    const std::vector<Column> lists = group.GetAll();
    for (const std::string& uid : sheets.GetUids(lists[0].Sheet)) {
      std::string lengths;
      std::set<size_t> different;
      for (size_t i = 0; i < lists.size(); i++) {
        const size_t length = GetLength(sheets, below, uid, lists[i]);
        if (length == 0 && i >= group.Needed.size()) continue;
        different.insert(length);
        lengths += Pellix::Format(" {0} ({1})", sheets.GetName(lists[i]), length);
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
