/*
 * Creates the data folder and restricts it to its owner.
 */
#include "services/host/services_folder.h"

#include <sys/stat.h>

#include <cerrno>
#include <system_error>

#include "platform/system/files.h"

namespace Vantor {

using Pellix::FileError;

ServicesFolder::ServicesFolder(std::string path) : path_(std::move(path)) {
  Pellix::Files::CreateFolder(path_);
  // Runs for existing folders too, so looser permissions from earlier are replaced by 0700.
  if (chmod(path_.c_str(), S_IRWXU) != 0) {
    throw FileError(FileError::Kind::AccessDenied, "Cannot keep others out of " + path_ + ": " +
                                                       std::generic_category().message(errno));
  }
}

}  // namespace Vantor
