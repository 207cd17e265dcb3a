#include "ai/behavior_trees/behavior_node_type.h"

#include <cassert>

#include "core/utils/string_utils.h"

namespace Pellix {

std::vector<BehaviorNodeType::Parameter> BehaviorNodeType::ListParameters(
    ParameterNames names, std::initializer_list<std::string> type_names) {
  const StringUtils::List name_list = StringUtils::StringToList(names, " ");
  assert(type_names.size() == (names.empty() ? 0 : name_list.size()));
  std::vector<Parameter> parameters;
  for (const std::string& type_name : type_names) {
    parameters.push_back({name_list[parameters.size()], type_name});
  }
  return parameters;
}

}  // namespace Pellix
