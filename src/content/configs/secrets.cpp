#include "content/configs/secrets.h"

#include <cstdlib>

#include "core/utils/string_utils.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "platform/text/text.h"

namespace Vantor::inline Configs {

using Pellix::StringUtils;

std::string Secrets::GetSecretValue(std::string_view name) {
  const std::string upper_name = Pellix::Text::ToUpper(name);
  if (const char* value = std::getenv(("VANTOR_" + upper_name).c_str())) return value;

  const char* chosen_file = std::getenv("VANTOR_SECRETS");
  const std::string file = chosen_file ? chosen_file : Pellix::Folders::GetShipped() + "/secrets";
  if (!Pellix::Files::Exists(file)) return "";
  const Pellix::Bytes content = Pellix::Files::ReadAll(file);
  for (std::string line : StringUtils::StringToList(Pellix::AsText(content), "\n")) {
    if (StringUtils::RemovePrefix(line, upper_name + "=")) {
      return std::string(Pellix::Text::Trim(line));
    }
  }
  return "";
}

}  // namespace Vantor::inline Configs
