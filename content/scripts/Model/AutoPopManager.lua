-- The panels that wait to be opened by the next home screen. UIManager keeps their queue.
AutoPopManager = {}

-- Compiled code calls this before it queues the offer that follows a test drive. Nothing older shall come before that.
function AutoPopManager.CheckAutoPopPanel()
    LumoFramework.UIManager.ClearAutoOpenPanel()
end
