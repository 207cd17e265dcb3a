#pragma once

#include "player_meta/alliance/alliance_msg.h"
#include "ui/bindings/template_alliance_chat_elements.h"
#include "ui/bindings/template_alliance_chat_system_elements.h"

/// What the rows of an alliance's talk show. `item` is a `TemplateAllianceChatElements` for what a
/// player has written, and a `TemplateAllianceChatSystemElements` for all else.
namespace Vantor::AllianceMsgItems {

/// A click on the writer's picture sends `AllianceChatAvatarClicked` with his id. A request to join
/// can be answered in place, by those who may. That sends `AllianceMessageRemove` with the
/// message's id.
void Refresh(GeneratedElements& item, const AllianceMsg& msg);
void UpdateTimestamp(GeneratedElements& item, const AllianceMsg& msg);

}  // namespace Vantor::AllianceMsgItems
