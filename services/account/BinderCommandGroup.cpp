#include "services/account/BinderCommandGroup.h"

#include "services/account/BinderLoginCommand.h"
#include "services/account/BinderSignInCommands.h"
#include "shell/session/BinderCommandEvent.h"

using namespace LumoFramework;

BinderCommandGroup::BinderCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                       BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : BaseCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    // In parallel: the login goes by the user who was signed in before, so a first request only signs in.
    EventMapper().Map(BinderCommandEvent::LoginGameCenter).To<BinderGameCenterCommand>().To<BinderLoginCommand>();
    EventMapper().Map(BinderCommandEvent::LoginGooglePlay).To<BinderGooglePlayCommand>().To<BinderLoginCommand>();
}
