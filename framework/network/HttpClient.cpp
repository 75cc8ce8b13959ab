/*
 * Sends each request as a task of its own from a pool and turns the task's message into calls of
 * the handlers. `HandleMessage` announces the answer through `PeerShut`, delivers it, reports a
 * failure back through the task and finally returns the task to the pool. Handlers may change the
 * client on the way, so ownership of the task is checked again before each later step.
 */
#include "framework/network/HttpClient.h"

#include "framework/network/OpCodeConst.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

HttpClient::HttpClient(std::string url) : m_Url(std::move(url)) {
    m_HttpTasks.SetMaxTasks(3);
}

void HttpClient::SetShutPeerListener(Engine::Callback<void(bool)> target) {
    PeerShut.Clear();
    PeerShut.Add(std::move(target));
}

void HttpClient::SendMessage(Message message, int) {
    // Only a login makes room for itself. With three tasks working, a fourth request of another
    // kind gives nobody up.
    if (message.OpCode == OpCodeConst::CS_LOGIN_MSG && std::ssize(m_HttpTasks.WorkingTasks()) >= m_HttpTasks.MaxTasks())
        GiveUpOldestLogin();
    const std::shared_ptr<PeerHttp> task = m_HttpTasks.GenerateTask();
    // The opcode is read here, before the message is moved away in the next step.
    // `GiveUpOldestLogin` finds tasks by it.
    task->Init(m_Url, message.OpCode);
    task->SendMessage(std::move(message), PeerHttp::TimeoutSecs);
    task->MessageReceived.Add({this, &HttpClient::HandleMessage});
}

void HttpClient::GiveUpOldestLogin() {
    const auto& tasks = m_HttpTasks.WorkingTasks();
    const auto oldest = std::ranges::find(tasks, OpCodeConst::CS_LOGIN_MSG, &PeerHttp::OpCode);
    // Without an answer, which would reach the handlers of the newest.
    if (oldest != tasks.end())
        m_HttpTasks.RemoveTask(oldest->get());
}

void HttpClient::HandleMessage(const IncommingMessage& message) {
    // A handler may replace this client, or shut it and send anew: then the task already serves another request.
    const std::shared_ptr<Object> self = KeepAlive();
    auto& task = static_cast<PeerHttp&>(*message.Peer());
    const int transaction = task.TransactionId();
    // A changed transaction id means that the task serves another request, and an empty event that
    // nobody listens to it any more. In both cases it must be left alone.
    const auto isStillOurs = [&] { return task.TransactionId() == transaction && !task.MessageReceived.IsEmpty(); };

    Guard(message, [&] { PeerShut(task.blockUI); });
    // Reset after `PeerShut`, so that a listener that throws there doesn't count as a failed
    // answer. From here on the flag covers the response handler as well as the opcode's handler.
    m_HandlerFailed = false;
    const bool hasHandler = Deliver(message);
    if ((!hasHandler || m_HandlerFailed) && isStillOurs())
        message.Respond(ResponseStatus::Error);
    // Whoever sent the request still waits for its end.
    if (!hasHandler && message.Status() == ResponseStatus::Success && isStillOurs())
        Deliver(task.NetErrorMessage());
    if (isStillOurs())
        m_HttpTasks.RemoveTask(&task);
}

// Even when this returns false, the response handler has already been given the message.
bool HttpClient::Deliver(const IncommingMessage& message) {
    if (Dispatch(message))
        return true;
    LoggerHelper::Log(fmt::format("response error: message opCode {0} has not set handler!", message.OpCode()));
    return false;
}

void HttpClient::OnHandlerFailed(const IncommingMessage& message, const std::exception& error) {
    m_HandlerFailed = true;
    LoggerHelper::ErrorFormat("response error: message opCode {0} has a exception!", message.OpCode());
    LoggerHelper::Exception(error);
}

} // namespace LumoFramework
