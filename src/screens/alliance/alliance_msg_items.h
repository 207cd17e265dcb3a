#pragma once

#include "player_meta/alliance/alliance_msg.h"
#include "ui/bindings/template_alliance_chat_elements.h"
#include "ui/bindings/template_alliance_chat_system_elements.h"

/// What the rows of an alliance's talk show.
namespace Vantor::AllianceMsgItems {

/// A click on the writer's picture sends `AllianceChatAvatarClicked` with his id.
void Refresh(TemplateAllianceChatElements& item, const AllianceMsg& msg);
/// A request to join can be answered in place, by those who may. That sends `AllianceMessageRemove`
/// with the message's id.
void Refresh(TemplateAllianceChatSystemElements& item, const AllianceMsg& msg);

void UpdateTimestamp(ILabel& label, const AllianceMsg& msg);

}  // namespace Vantor::AllianceMsgItems
