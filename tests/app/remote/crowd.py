"""Forty phones of a bar, and somebody with a thousand addresses who means harm: crowd.py PORT. Prints the ids of the
phones' requests. Every address is one of 127.0.0.0/8."""
import json
import socket
import sys
import time
import urllib.parse
from concurrent.futures import ThreadPoolExecutor

PIN = "864209"
SINGERS = [f"Singer {number}" for number in range(40)]


def ask(port, address, line, body=None, headers=""):
    content = b"" if body is None else json.dumps(body).encode()
    with socket.create_connection(("127.0.0.1", port), 60, (address, 0)) as connection:
        connection.sendall(f"{line} HTTP/1.1\r\n{headers}Content-Length: {len(content)}\r\n\r\n".encode() + content)
        received = b""
        while piece := connection.recv(65536):
            received += piece
    head, body = received.split(b"\r\n\r\n", 1)
    return int(head.split()[1]), json.loads(body)


class Phone:
    """As the singers' page speaks."""

    def __init__(self, port, number):
        self.port, self.singer, self.address = port, SINGERS[number], f"127.0.2.{number + 1}"
        scope = self.ask("GET /api/state")["scope"]
        self.ask("GET /api/singer/check?name=" + urllib.parse.quote(self.singer))
        self.ask("POST /api/singer", {"singer": self.singer, "code": PIN, "confirmCode": PIN}, status=201)
        cookie = {"schema": "kest-remote-login-v1", "singer": self.singer, "code": PIN, "profileId": scope["profileId"],
                  "venueId": scope["venueId"], "venueName": scope["venueName"], "updatedAt": f"2026-01-02T20:15:16.{number:03}Z"}
        self.cookie = f"Cookie: kestRemoteLogin={urllib.parse.quote(json.dumps(cookie))}\r\n"

    def ask(self, line, body=None, headers="", status=200):
        got, answer = ask(self.port, self.address, line, body, "Content-Type: application/json\r\n" + headers)
        assert got == status, (self.singer, line, got, answer)
        return answer

    def request(self, _):
        for text in ("lon", "long", "long song"):
            found = self.ask("GET /api/search?q=" + urllib.parse.quote(text), headers=self.cookie)
        song = found["results"][0]
        sent = self.ask("POST /api/queue", {"singer": self.singer, "singerCode": PIN, "songId": song["id"],
                                            "libraryRevision": found["libraryRevision"], "title": song["title"],
                                            "artist": song["artist"], "path": ""}, self.cookie, 202)
        assert sent["canAdd"], (self.singer, sent)
        self.ask("POST /api/singer/login", {"singer": self.singer, "code": PIN}, self.cookie)
        return sent["requestId"]


def harm(port, number, began):
    """What one of the thousand addresses does. Once many have tried wrong PINs, it has the right ones, and must not learn
    that before those are forgotten."""
    address = f"127.{1 + number // 250}.7.{1 + number % 250}"
    singer, own = SINGERS[number % len(SINGERS)], f"Stranger {number}"
    knows = number >= 12 * len(SINGERS) and time.monotonic() < began + 40
    for code in (f"{number:06}", PIN) if knows else (f"{number:06}",):
        status, _ = ask(port, address, "POST /api/singer/login", {"singer": singer, "code": code})
        assert status in (403, 429), (number, status)
    _, sent = ask(port, address, "POST /queue", {"singer": singer, "singerCode": f"{number:06}", "title": "Long Song"})
    assert not sent.get("canAdd"), (number, sent)
    ask(port, address, "POST /api/singer", {"singer": own, "code": "111111", "confirmCode": "111111"})
    ask(port, address, "POST /queue", {"singer": own, "singerCode": "111111", "title": "Long Song"})
    ask(port, address, "GET /api/search?q=song")


def play(port):
    phones = [Phone(port, number) for number in range(len(SINGERS))]
    with ThreadPoolExecutor(8) as strangers, ThreadPoolExecutor(4) as bar:
        attack = [strangers.submit(harm, port, number, time.monotonic()) for number in range(1000)]
        sent = [bar.submit(phone.request, turn) for turn in range(2) for phone in phones]
        for done in attack:
            done.result()
        return [request.result() for request in sent]


if __name__ == "__main__":
    print(json.dumps(play(int(sys.argv[1]))))
