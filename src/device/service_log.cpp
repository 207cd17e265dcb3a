/*
 * Opens a log file for appending and wraps it in a function that writes lines.
 */
#include "device/service_log.h"

#include <memory>

#include "core/logging/debug.h"
#include "core/vantor.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"

namespace Vantor {

std::function<void(std::string_view)> OpenServiceLog(const std::string& name) {
  try {
    const auto file = std::make_shared<LogFile>(Files::OpenAppend(Folders::GetData() + "/" + name));
    // The function and its copies share the file, which closes with the last of them.
    return [file](std::string_view line) { file->WriteLine(line); };
  } catch (const FileError& error) {
    Debug::LogWarningFormat("There is no {0}: {1}", name, error.what());
    return {};
  }
}

}  // namespace Vantor
