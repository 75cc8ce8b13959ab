-- What compiled code calls when something happens on the connection.
NetResponse = { IsConnected = false }

NetResponse.HandleMessage = Net.Receive

local function SetConnected(connected)
    NetResponse.IsConnected = connected
    Events.Emit(Events.ConnectionChanged)
end

function NetResponse.SocketConnected()
    SetConnected(true)
end

function NetResponse.SocketDisConnect()
    SetConnected(false)
end
