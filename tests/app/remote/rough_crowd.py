"""The real program under a rough crowd of phones while a song plays. Runs inside try-program, which starts it with
--remote-lan; every phone is an address of 127.0.0.0/8."""
import glob
import json
import os
import random
import resource
import socket
import subprocess
import sys
import time
import wave
from concurrent.futures import ThreadPoolExecutor

sys.dont_write_bytecode = True
import crowd

HOME = os.environ["HOME"]
PORT = int(os.environ["PORT"])


def wait_for(condition, what):
    deadline = time.monotonic() + 90
    while not (result := condition()):
        assert time.monotonic() < deadline, "never " + what
        time.sleep(0.05)
    return result


def rest_of(connection):
    received = b""
    with connection:
        try:
            while piece := connection.recv(65536):
                received += piece
        except ConnectionResetError:  # it closed with bytes of ours unread
            pass
    return received


def command(name):
    tool = socket.socket(socket.AF_UNIX)
    tool.settimeout(60)
    tool.connect(descriptor["fullServerName"])
    tool.sendall(json.dumps({"token": descriptor["token"], "command": name}).encode() + b"\n")
    return json.loads(rest_of(tool))


def connect(phone):
    connection = socket.create_connection(("127.0.0.1", PORT), 60, (f"127.0.0.{phone}", 0))
    connection.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
    return connection


def reply(connection):
    head, body = rest_of(connection).split(b"\r\n\r\n", 1)
    assert b"\r\nContent-Length: %d\r\n" % len(body) in head, head
    return int(head.split()[1]), json.loads(body)


def send(phone, *pieces):
    connection = connect(phone)
    for piece in pieces:
        connection.sendall(piece)
    return reply(connection)


def http(line, body=None, headers=""):
    content = b"" if body is None else json.dumps(body).encode()
    if "Content-Type" not in headers:
        headers += "Content-Type: application/json\r\n"
    return f"{line} HTTP/1.1\r\n{headers}Content-Length: {len(content)}\r\n\r\n".encode() + content


def operate(name, **parameters):
    headers = f"Authorization: Bearer {descriptor['token']}\r\nContent-Type: application/json\r\n"
    status, answer = send(1, http("POST /api/operation", {"operation": name, "parameters": parameters}, headers))
    assert status == 200, answer


def play_a_song():
    path = HOME + "/Long Song.wav"
    with wave.open(path, "wb") as song:
        song.setparams((1, 2, 8000, 0, "NONE", ""))
        song.writeframes(bytes(16000 * 400))
    operate("add_song", path=path, title="Long Song", artist="Band", format="wav")
    operate("enqueue", singer="Ann", songId=1)
    operate("advance")
    operate("play")
    wait_for(lambda: command("playback")["positionMs"] > 0, "played")


def split_oversized_and_random():
    claim = http("POST /api/singer", {"singer": "Bo", "code": "975310", "confirmCode": "975310"})
    assert send(2, *(bytes([byte]) for byte in claim))[0] == 201
    assert send(2, http("GET /health") * 2)[0] == 200
    assert send(3, b"x" * 131073) == (413, {"status": "error", "message": "Request too large"})
    assert send(3, b"POST /queue HTTP/1.1\r\nContent-Length: 65537\r\n\r\n")[0] == 413
    chance = random.Random(1)
    for _ in range(150):
        damaged = bytearray(claim)
        for _ in range(chance.randrange(1, 8)):
            damaged[chance.randrange(len(damaged))] = chance.randrange(256)
        for noise in (bytes(damaged), chance.randbytes(chance.randrange(300))):
            assert send(chance.randrange(10, 60), noise + b"\r\n\r\n" + b" " * 1000)[0] in (201, 400, 404, 409, 415)

    status, answer = send(2, http("POST /queue", {"singer": "Bo", "singerCode": "975310", "title": "Long Song"}))
    assert (status, answer["canAdd"]) == (202, True), answer


def too_many_connections():
    idle = [connect(100 + index) for index in range(64)]
    assert send(4, http("GET /health"))[0] == 200
    assert reply(idle.pop(0)) == (503, {"status": "busy", "message": "Too many active remote connections"})
    idle[-1].sendall(http("GET /health"))
    assert reply(idle.pop())[0] == 200
    for connection in idle:
        connection.close()
    wait_for(lambda: send(4, http("GET /health"))[0] == 200, "made room")


def pages_that_nobody_reads():
    """Where a phone has no room for the page, the program keeps the rest, and a descriptor for it."""
    limit = resource.getrlimit(resource.RLIMIT_NOFILE)[1]
    resource.setrlimit(resource.RLIMIT_NOFILE, (limit, limit))
    unread, descriptors = [], []
    for number in range(980):
        unread.append(socket.socket())
        unread[-1].setsockopt(socket.IPPROTO_TCP, socket.TCP_MAXSEG, 200)
        unread[-1].setsockopt(socket.SOL_SOCKET, socket.SO_RCVBUF, 1)
        unread[-1].connect(("127.0.0.1", PORT))
        unread[-1].sendall(http("GET /"))
        if number % 20 == 19:
            assert send(4, http("GET /health"))[0] == 200
            descriptors.append(len(os.listdir(f"/proc/{descriptor['pid']}/fd")))
    assert 512 <= max(descriptors) < 700, descriptors
    page = connect(4)
    page.sendall(http("GET /"))
    assert rest_of(page).endswith(b"</html>\n")
    for connection in unread:
        connection.close()


def a_full_bar():
    """The window keeps answering meanwhile."""
    with ThreadPoolExecutor(1) as bar:
        night, answers = bar.submit(crowd.play, PORT), []
        while not night.done():
            asked = time.monotonic()
            command("playback")
            answers.append(time.monotonic() - asked)
            time.sleep(0.02)
        assert len(night.result()) == 80
    answers.sort()
    assert answers[len(answers) * 95 // 100] < 0.5, answers[-20:]


def guessing_pins():
    guesses = [send(5, http("POST /api/singer/login", {"singer": "Bo", "code": f"{pin:06}"})) for pin in range(123)]
    assert [status for status, _ in guesses] == [403] * 10 + [429] * 113
    assert guesses[-1][1]["retryAfterSeconds"] == 1800
    login = http("POST /api/singer/login", {"singer": "Bo", "code": "975310"})
    assert [send(5, login)[0], send(5, http("GET /health"))[0], send(2, login)[0]] == [429, 200, 200]


def quit_and_read_the_log():
    assert command("quit")["message"] == "Kest saved the session and is closing"
    log = os.path.join(os.path.dirname(descriptor_path), "logs", "network-requests.jsonl")
    wait_for(lambda: os.path.exists(log) and '"127.0.0.5"' in open(log).read(), "wrote its log")
    notes = [row["note"] for row in map(json.loads, open(log)) if row["peer"] == "127.0.0.5" and "note" in row]
    assert notes[-3:] == ["rate-limited", "rate-limit-ban", "banned"], notes
    for folder, _, names in os.walk(HOME + "/data"):
        for name in names:
            assert b"975310" not in open(os.path.join(folder, name), "rb").read(), f"the PIN stands in {name}"


def choose_the_offered_profile():
    def xdotool(*arguments):
        return subprocess.run(["xdotool", *arguments], capture_output=True).stdout

    def chooser_is_open():
        return xdotool("search", "--onlyvisible", "--name", "Kest Profile Chooser")

    wait_for(chooser_is_open, "asked for a profile")
    wait_for(lambda: xdotool("key", "Return") or not chooser_is_open(), "took the profile")


descriptor_path = wait_for(lambda: glob.glob(HOME + "/data/*/*/runtime-control.json"), "announced itself")[0]
descriptor = json.load(open(descriptor_path))
if os.environ["NIGHT"] == "quit-at-once":
    assert command("quit")["statusCode"] == 200
elif os.environ["NIGHT"] == "profile-choice":
    choose_the_offered_profile()
    wait_for(lambda: not command("state")["mediaWorkInProgress"], "came to rest")
    assert send(2, http("GET /health"))[0] == 200
    assert command("quit")["statusCode"] == 200
else:
    wait_for(lambda: not command("state")["mediaWorkInProgress"], "came to rest")
    play_a_song()
    began, position = time.monotonic(), command("playback")["positionMs"]
    for trial in (split_oversized_and_random, too_many_connections, pages_that_nobody_reads, a_full_bar, guessing_pins):
        trial()
    due = position + 1000 * (time.monotonic() - began)
    playback = command("playback")
    assert playback["playbackStatus"] == "playing" and playback["positionMs"] > 0.9 * due, (playback, due)
    quit_and_read_the_log()
