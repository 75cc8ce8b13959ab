-- Messages as tables, by their names in Net/Messages:
--
--     Net.Send("Challenge", { stageId = 10101 })
--     Net.On("StageRecord", function(record) print(#record.gateList) end)
--
-- The waiting mask, time-outs, error notices and reconnection are compiled code's business.
Net = {}

local pb = require "pb"

local PACKAGE = "com.orvanta.online.message.proto."
local ANSWER_SECONDS = 15

local byName, byOpcode = {}, {}
for name, line in pairs(require "Net/Messages") do
    local message = { name = name, opcode = line[1], file = line[2] .. ".proto" }
    message.type = (line.package or PACKAGE) .. line[3]
    byName[name], byOpcode[message.opcode] = message, message
end

local function Named(name)
    return byName[name] or error("Net/Messages has no " .. tostring(name), 3)
end

local function ReadSchema(file)
    return LuaHelper.GetLuaManager():GetProtoBytes("bytes_pb_" .. file:gsub("%.proto$", ""))
end

function Net.LoadSchemas()
    for _, message in pairs(byName) do
        if not pb.type(message.type) then
            pb.load(ReadSchema(message.file), message.file, ReadSchema)
        end
    end
end

function Net.Send(name, fields)
    local message = Named(name)
    local body = pb.encode(message.type, fields or {})
    LuaHelper.GetNetworkManager():SendSocketMessage(message.opcode, body, ANSWER_SECONDS)
end

-- Listeners get the message and its bytes. They hear in the order in which they came, so the models before any screen.
-- `owner`: see Events.On.
function Net.On(name, listener, owner)
    Events.On(Named(name).opcode, listener, owner)
end

-- Opcodes that the scripts don't know are passed over. Those below 0 stand for an answer that doesn't come.
function Net.Receive(opcode, body)
    local message = byOpcode[opcode]
    if message then
        local isSound, fields = pcall(pb.decode, message.type, body)
        if not isSound then
            Events.Emit(Events.Unusable, message.name)
            error(fields, 0)
        end
        Events.Emit(opcode, fields, body)
    elseif opcode < 0 then
        Events.Emit(Events.Unanswered)
    end
end
