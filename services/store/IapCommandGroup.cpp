/*
 * Ties the event of a paid purchase to the command that reports it, so PurchaseManager needs only
 * to post the event.
 */
#include "services/store/IapCommandGroup.h"

#include "services/store/IapPayCommand.h"

using namespace LumoFramework;

IapCommandGroup::IapCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                 BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : BaseCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    EventMapper().Map(IapCommandEvent::IapPayStart).To<IapPayCommand>();
}
