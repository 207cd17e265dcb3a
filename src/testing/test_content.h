#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/bundles/bundle.h"
#include "platform/system/bytes.h"
#include "testing/test_application.h"

namespace Vantor {

/// Sources of content that a test writes and builds.
class TestContent {
 public:
  /// `path`: relative to the source folder.
  void Write(const std::string& path, std::string_view text);
  /// Builds the sources and returns the problems, whose paths are relative to the source folder.
  /// Art needs a running application.
  std::vector<std::string> Build() const;
  /// Opens a built bundle. `path`: relative to the output folder.
  Pellix::Ref<Pellix::Bundle> Open(const std::string& path) const;
  /// The contents of a built sheet file. `path`: below "content", without its extension.
  Pellix::Bytes ReadSheets(const std::string& path) const;

  std::string GetSource() const { return folder_.GetPath() + "/in"; }
  std::string GetOutput() const { return folder_.GetPath() + "/out"; }

 private:
  Pellix::TemporaryFolder folder_;
};

}  // namespace Vantor
