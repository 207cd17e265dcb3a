/*
 * Covers the screen with slanted, nearly transparent labels that alternate between the player's id
 * and the build. The texts are put together once, in the constructor, so a later change of the id
 * doesn't show.
 */
#include "camera_input/overlays/watermark_manager.h"

#include "content/configs/pref_constants.h"
#include "content/configs/revision_info.h"
#include "platform/system/clock.h"
#include "platform/system/preferences.h"
#include "platform/text/format.h"

namespace Vantor {

WatermarkManager::WatermarkManager() {
  const std::string build =
      Format("{0} {1}  {2}", RevisionInfo::APP_VERSION_SHORT, RevisionInfo::BUILD_NUMBER,
             Clock::GetUtcNow().Format("MM/dd/yyyy HH:mm"));
  const std::string texts[] = {
      Format("{0}    {0}", Preferences::GetText(PrefConstants::GetPlayerIdPref())),
      Format("{0}  {0}  {0}", build)};
  // The labels' centres run from -510 to 630 in steps of 60, and even numbers carry the player's
  // id.
  for (int i = 0; i < 20; i++) {
    const Ref<Label> label = canvas_.AddLabel(Format("watermarkLabel_{0}", i), {0.5F, 0.5F},
                                              {static_cast<float>(60 * i - 510), 10}, {1000, 100});
    label->GetObject()->SetLocalEulerAngles({0, 0, 45});
    label->SetText(texts[i % 2]);
    label->SetFontSize(20);
    label->SetColor({1, 1, 1, 0.135F});
  }
}

}  // namespace Vantor
