/*
 * Turns the command line into server options and faults, starts the server and then sleeps until
 * SIGINT or SIGTERM. The order matters: the arguments are checked before anything is built, the
 * signals are blocked before the server exists, and the faults are registered before it starts.
 * Bad arguments end the process with 2, an exception while setting up or starting the server with
 * 1.
 */
#include "devserver/DevServer.h"
#include "engine/core/Numbers.h"

#include <fmt/core.h>

#include <csignal>
#include <map>

namespace {

constexpr const char* Usage = R"(usage: tarn-devserver [options]
Stands in for the game's servers on 127.0.0.1, until it is interrupted.

  --port <number>            18700 unless given; 0 takes any free one
  --resources <folder>       holds one folder per resource version, named by its number
  --tables <folder>          the sources of the game's tables, which tell it the stages and products
  --players <file>           keeps the players there, and not only in memory
  --certificate <file>       with --key: speaks https and wss; both are PEM files
  --key <file>
  --tutorial                 new players start with the tutorial battle
  --fault <target>=<fault>   misbehaves; may be given several times

A target is an opcode, versionCheck, connect or the name of a resource file.
A fault is delay:<ms>, slow:<ms>, withhold, refuse, close, error:<id>, not-logged-in, damage, cut or replace:<text>.
)";

// Read walks the words and hands each name with its value to Take, which fills Options or Faults.
// Both give false at the first word they can't use, and main then prints the usage.
struct Arguments {
    DevServer::Options Options{.Port = 18700};
    std::map<std::string, Fault> Faults;

    bool Take(std::string_view name, std::string_view value) {
        const std::map<std::string_view, std::filesystem::path*> paths = {{"--resources", &Options.ResourceFolder},
                                                                          {"--players", &Options.PlayersFile},
                                                                          {"--tables", &Options.TablesFolder},
                                                                          {"--certificate", &Options.CertificateFile},
                                                                          {"--key", &Options.KeyFile}};
        if (paths.contains(name)) {
            *paths.at(name) = value;
            return true;
        }
        if (const auto port = Engine::ParseNumber<std::uint16_t>(value); name == "--port" && port) {
            Options.Port = *port;
            return true;
        }
        // Without an equals sign `equals` is npos, and npos + 1 wraps to 0, so substr takes the
        // whole value and doesn't throw; the condition then turns it down. In `connect=delay:200`
        // the target is `connect` and the fault's text `delay:200`.
        const std::size_t equals = value.find('=');
        if (const auto fault = Fault::Parse(value.substr(equals + 1));
            name == "--fault" && equals != value.npos && fault) {
            // A target that is given twice keeps its last fault.
            Faults[std::string(value.substr(0, equals))] = *fault;
            return true;
        }
        return false;
    }

    bool Read(int count, char** words) {
        for (int i = 1; i < count; ++i) {
            const std::string_view name = words[i];
            // The one option without a value. For the others `++i` moves on to the value, and a
            // name at the very end has none.
            if (name == "--tutorial")
                Options.Tutorial = true;
            else if (++i == count || !Take(name, words[i]))
                return false;
        }
        // A certificate needs its key and the other way round, so both or neither must be given.
        return Options.CertificateFile.empty() == Options.KeyFile.empty();
    }
};

void PrintLine(const std::string& line) {
    fmt::print("{0}\n", line);
    // Output to a pipe or file is buffered in blocks; without the flush, whoever waits there for a
    // line could wait until the process ends.
    std::fflush(stdout);
}

} // namespace

int main(int argc, char** argv) {
    Arguments arguments;
    if (!arguments.Read(argc, argv)) {
        fmt::print(stderr, "{0}", Usage);
        return 2;
    }
    arguments.Options.Log = PrintLine;

    // Blocked before the server's thread starts, so that only sigwait gets them.
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    try {
        DevServer server(arguments.Options);
        for (const auto& [target, fault] : arguments.Faults)
            server.Misbehave(target, fault);
        server.Start();
        PrintLine("listening on " + server.Url());
        int ending = 0;
        // Takes the signal in an ordinary call and not in a handler, so `server` is destroyed
        // normally on leaving the block.
        sigwait(&endings, &ending);
    } catch (const std::exception& error) {
        fmt::print(stderr, "tarn-devserver: {0}\n", error.what());
        return 1;
    }
}
